#pragma once

#include "core/DictionaryWithDefault.h"
#include "model/ServerStateBase.h"
#include "model/player/SavedForPlayer.h"
#include "model/quests/Quest.h"
#include "net/PlayerOrder.h"

class PropertyList;
namespace Server {
struct UpdateDailyQuests;
}

/// The player's quests. Only the server moves them on: what a claim came to shows with its next
/// push.
class QuestState : public ServerStateBase<QuestState> {
 public:
  using List = std::vector<Ref<Quest>>;

  /// By their ServerIDs.
  DictionaryWithDefault<std::string, Ref<Quest>> Quests;
  // Sorted, and made anew by every push. The recommended quest comes first among the incomplete
  // ones.
  List UnclaimedQuests, UnclaimedCompleteQuests, IncompleteQuests, CompletedQuests;

  /// With the quests that a push was about; with none at the end of the session.
  static Global<Event<const List&>> QuestStateUpdated;
  /// For the first time.
  static Global<Event<const Ref<Quest>&>> QuestMarkedSeen;

  /// What the player should do next; none without an incomplete quest.
  Ref<Quest> RecommendedQuest() const;
  /// The first one of that kind.
  Ref<Quest> FindQuestById(::Quests id) const;
  /// Ask whether it is open before it is given.
  static PlayerOrder ClaimOf(const Quest& quest);
  void ClaimReward(Quest& quest, AckHandler acknowledged = {});

  // What the player has looked at, on this device.
  bool IsNew(::Quests id) const;
  void MarkQuestSeen(const Ref<Quest>& quest);
  void MarkQuestsSeen(QuestSets set);
  int CountUnseenQuests() const;
  int CountUnseenQuests(QuestSets set) const;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void ResetState() override;

 private:
  void DailyQuestsReceived(const Server::UpdateDailyQuests& update);
  void AddOrRefreshQuests(const std::vector<Server::Quest>& records);
  void SortIntoLists();
  void Recommend();
  int CountCompleted(::Quests id) const;

  void Save(PropertyList& properties, const std::string& playerId);
  void Load(const PropertyList& properties, const std::string& playerId);

  std::optional<SavedForPlayer> saved_;
  std::vector<::Quests> seen_;  // in the order in which they were seen
};
