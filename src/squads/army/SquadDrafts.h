#pragma once

#include "core/DictionaryWithDefault.h"
#include "core/MonoSingleton.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "engine/values/Ref.h"

class Card;
class Squad;
enum class SquadGridTypes : std::int32_t;
namespace Server {
struct UpdateSquadStates;
}

/// What the player has changed in his squads and the server has not acknowledged yet. SquadState
/// shows it at once, so that Card::IsInSquad and the like tell how things are now, whatever the
/// server tells meanwhile. It is sent in the next frame, or as soon as the server can be asked
/// again, also when the player has left the page.
class SquadDrafts : public MonoSingleton<SquadDrafts> {
 public:
  /// The player has changed a squad, or the server has told of squads: lists of cards fill anew.
  static Global<Event<>> Changed;

  // These follow no rules: ask CardMoves.
  /// Both cards change places where there is one already.
  void Place(const Card& card, Squad& squad, SquadGridTypes slot);
  void Remove(const Card& card, Squad& squad);
  void Rename(Squad& squad, const std::string& name);
  /// Somebody else has changed its cards.
  void Keep(const Squad& squad);

  /// The server has answered for all of them.
  bool IsEmpty() const { return drafts_.empty() && sent_.empty(); }
  /// It did not take the last ones.
  bool WereRefused() const { return wereRefused_; }
  /// Leaves them where the last ones, or SquadState, are still waiting for an answer.
  void Send();

  /// The squad in which a card stands, as far as it counts for another one: in the arena fights a
  /// copy, whose cards are in their own squads, too.
  static Ref<Squad> HolderOf(const Card& card, const Squad& forSquad);

 protected:
  void OnCreate() override;
  void OnUpdate() override { Send(); }

 private:
  struct Draft {
    DictionaryWithDefault<SquadGridTypes, std::string> cards;
    std::string name;
    bool operator==(const Draft& other) const;
  };
  using Drafts = DictionaryWithDefault<std::string, Draft>;  // by the squads' ids

  static void Show(const Drafts& drafts);
  void Remember(const Squad& squad);
  void OnSquadsTold(const Server::UpdateSquadStates& update);
  void OnAnswered(int status);
  void ForgetTold();
  void FollowServer();

  Drafts drafts_;
  Drafts sent_;
  Drafts taken_;  // acknowledged, and not told yet
  bool wereRefused_ = false;
  Drafts told_;  // how the server has told of these two since
  TaskHandle follow_;
};
