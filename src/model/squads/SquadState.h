#pragma once

#include "model/squads/Squad.h"

/// All squads that the client knows, and what the player asks about his own. His own squads change
/// with the server's pushes, and when he edits them: SquadDrafts asks the server for that.
class SquadState : public ServerStateBase<SquadState> {
 public:
  /// The squads of a push are there.
  static Global<Event<const Server::UpdateSquadStates&>> _onUpdateSquadStates;

  /// By their ids: the player's, those on their way to attack him, and those of battle logs.
  DictionaryWithDefault<std::string, Ref<Squad>> Squads;

  std::vector<Ref<Squad>> GetSquadsInBase(std::string_view baseId) const;
  /// None for a card that is in no squad, or only in those of the arena.
  Ref<Squad> GetSquadContainingCard(std::string_view inventoryId) const;

  // Of the first four requests one is under way at a time. What the player asks waits for its turn.
  void RequestSquadState();
  /// The squads shall have these cards, names and bases. `answered` hears what became of it.
  void RequestConfigureSquads(const std::vector<Server::Squad>& squads,
                              const Callback<void(int status)>& answered = {});
  /// They exchange their bases.
  void RequestSwapSquads(const Squad& squad1, const Squad& squad2);
  /// `onRequest` hears when it is on its way.
  void RequestSquadQuickReturn(const Squad& squad, const Callback<void()>& onRequest = {});
  void RequestSquadCancelAction(Squad& squad);

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void ResetState() override;

 private:
  void LoadSquadState(const Server::UpdateSquadStates& update);
  void OnIncomingAttacksUpdated(const std::vector<std::string>& removedAttacks);
  /// False while another request is under way.
  bool BeginRequest();
  void SetBusy(const std::vector<std::string>& ids, bool busy) const;
  /// Sends it when it is its turn, unless a squad is gone or no longer meant by then.
  Task AskWhenIdle(std::vector<std::string> ids, Callback<bool(const Squad&)> isMeant,
                   Callback<void(const AckHandler&)> send);
};
