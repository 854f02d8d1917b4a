/*
 * Keeps the quests that the server pushes in a dictionary by server id, and derives four sorted
 * lists from it. Both kinds of push end in AddOrRefreshQuests, which updates the quests, rebuilds
 * the lists, picks a recommendation, sets the badge and raises the event last, so that listeners
 * find everything in place. A claim only sends a request and changes nothing here. Apart from
 * that, seen_ holds the kinds of quests that the player has looked at, which Save and Load keep
 * for each player.
 */
#include "model/quests/QuestState.h"

#include <algorithm>

#include "core/DictionaryExtensions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/QuestDefinitions.h"
#include "engine/language/JsonValue.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "enums/PrerequisiteTypes.h"
#include "model/notifications/NotificationState.h"
#include "model/player/PrerequisiteProgress.h"
#include "model/quests/QuestSetRules.h"
#include "model/tutorial/TutorialStart.h"
#include "net/GameServer4X.h"
#include "protocol/Quests.h"
#include "saving/PropertyStore.h"
#include "ui/pages/TutorialFacts.h"

MEMBERS(QuestState)

Global<Event<const QuestState::List&>> QuestState::QuestStateUpdated;
Global<Event<const Ref<Quest>&>> QuestState::QuestMarkedSeen;

namespace {

const std::string kSeenQuests = "SEEN_QUEST_IDS";

void TellTutorial(const Ref<Quest>& quest) {
  const FTUETypes tutorial = quest->Definition()->fTUETypes;
  // The default value stands for a quest without a tutorial.
  if (tutorial == FTUETypes()) return;
  if (quest->Completed) {
    TutorialFacts::End(tutorial);
  } else {
    TutorialFacts::AwaitElement(quest);
  }
}

bool MayBeRecommended(const Ref<Quest>& quest) {
  const FTUETypes tutorial = quest->Definition()->fTUETypes;
  // Renewed sets are left out, and a quest with a tutorial counts only if TutorialStart accepts
  // that tutorial.
  return !QuestSetRules::IsTimed(quest->Set()) &&
         (tutorial == FTUETypes() || TutorialStart::ValidateFTUEType(tutorial));
}

template <class Predicate>
QuestState::List Those(const QuestState::List& quests, Predicate fits) {
  QuestState::List found;
  std::ranges::copy_if(quests, std::back_inserter(found), fits);
  return found;
}

}  // namespace

void QuestState::OnCreate() {
  ServerStateBase::OnCreate();
  // Lets prerequisites ask for a quest: CountCompleted answers 1 or 0, however many quests of that
  // kind are completed.
  PrerequisiteProgress::Counts.Set(
      PrerequisiteTypes::QuestCompletion,
      {this, [this](const Prerequisite& needed) { return CountCompleted(needed.questId); }});
  saved_.emplace(SavedForPlayer::SaveHandler{this, &QuestState::Save},
                 SavedForPlayer::LoadHandler{this, &QuestState::Load});
}

void QuestState::OnEnable() {
  Listen(GameServer4X::_onUpdateQuestState,
         [this](const auto& update) { AddOrRefreshQuests(update.quests); });
  Listen(GameServer4X::_onUpdateDailyQuests, &QuestState::DailyQuestsReceived);
}

void QuestState::ResetState() {
  Quests.Clear();
  // The lists hold references of their own, so they have to be rebuilt to let go of the cleared
  // quests.
  SortIntoLists();
  QuestStateUpdated({});
}

void QuestState::DailyQuestsReceived(const Server::UpdateDailyQuests& update) {
  // The update replaces its whole set: quests of that set that it does not repeat are gone
  // afterwards. Other sets stay.
  for (const Ref<Quest>& quest : GetValues(Quests)) {
    if (quest->Set() == update.set) Quests.Remove(quest->ServerID);
  }
  AddOrRefreshQuests(update.quests);
}

void QuestState::AddOrRefreshQuests(const std::vector<Server::Quest>& records) {
  List touched;
  for (const Server::Quest& record : records) {
    // Sorting, tutorials and sets read the definition without asking whether there is one, so a
    // quest without it must not get in.
    if (!GameDefinitions::Quests[record.questId]) continue;
    touched.push_back(AddOrRefresh(Quests, record._id, record));
    TellTutorial(touched.back());
  }
  // This has to come before Recommend, which reorders the new IncompleteQuests, and before the
  // badge, which counts the new UnclaimedCompleteQuests.
  SortIntoLists();
  Recommend();
  NotificationState::SetUnseenNotifications(NotificationBadges::Quests,
                                            int(UnclaimedCompleteQuests.size()));
  QuestStateUpdated(touched);
}

void QuestState::SortIntoLists() {
  List all = GetValues(Quests);
  StableSort(all, [](const Ref<Quest>& a, const Ref<Quest>& b) { return a->CompareTo(b.get()); });
  auto isComplete = [](const Ref<Quest>& quest) { return quest->Completed; };
  // Filtering keeps the sorted order, so completed quests that wait for their claim lead this
  // list.
  UnclaimedQuests = Those(all, [](const Ref<Quest>& quest) { return !quest->Claimed; });
  UnclaimedCompleteQuests = Those(UnclaimedQuests, isComplete);
  IncompleteQuests = Those(all, std::not_fn(isComplete));
  CompletedQuests = Those(all, isComplete);
}

void QuestState::Recommend() {
  if (IncompleteQuests.empty()) return;
  const auto best = std::ranges::find_if(IncompleteQuests, &MayBeRecommended);
  // Moves the best one to the front and keeps the order of the others: A, B, C with C as the best
  // becomes C, A, B. If none qualifies, the first in sorted order is recommended.
  if (best != IncompleteQuests.end()) std::rotate(IncompleteQuests.begin(), best, best + 1);
  IncompleteQuests.front()->Recommended = true;
}

Ref<Quest> QuestState::RecommendedQuest() const {
  return IncompleteQuests.empty() ? nullptr : IncompleteQuests.front();
}

Ref<Quest> QuestState::FindQuestById(::Quests id) const {
  return Quests.FindValue([&](const Ref<Quest>& quest) { return quest->QuestID == id; });
}

PlayerOrder QuestState::ClaimOf(const Quest& quest) {
  // The order is told apart by the kind of quest, which is also all that the request names.
  return PlayerOrder::Of<Server::RequestClaimQuest>(std::to_string(int(quest.QuestID)));
}

void QuestState::ClaimReward(Quest& quest, AckHandler acknowledged) {
  GameServer4X::Send(Server::RequestClaimQuest{.quest = Server::Quest{.questId = quest.QuestID}},
                     ClaimOf(quest).UntilAnswered(quest, std::move(acknowledged)));
}

int QuestState::CountCompleted(::Quests id) const {
  return std::ranges::any_of(CompletedQuests, [&](const auto& one) { return one->QuestID == id; });
}

// Goes by kind and not by ServerID, so a daily quest that comes back under another ServerID is not
// new again.
bool QuestState::IsNew(::Quests id) const { return std::ranges::count(seen_, id) == 0; }

void QuestState::MarkQuestSeen(const Ref<Quest>& quest) {
  // Keeps seen_ free of duplicates, and the event to the first time.
  if (!quest || !IsNew(quest->QuestID)) return;
  seen_.push_back(quest->QuestID);
  QuestMarkedSeen(quest);
}

void QuestState::MarkQuestsSeen(QuestSets set) {
  for (const Ref<Quest>& quest : GetValues(Quests)) {
    if (quest->Set() == set) MarkQuestSeen(quest);
  }
}

int QuestState::CountUnseenQuests() const {
  // Counts quests, not kinds: two unseen ones of the same kind make 2.
  return int(std::ranges::count_if(
      Quests, [this](const auto& entry) { return IsNew(entry.value->QuestID); }));
}

int QuestState::CountUnseenQuests(QuestSets set) const {
  return int(std::ranges::count_if(Quests, [&](const auto& entry) {
    return entry.value->Set() == set && IsNew(entry.value->QuestID);
  }));
}

void QuestState::Save(PropertyList& properties, const std::string& playerId) {
  JsonValue::List ids;
  for (::Quests id : seen_) ids.emplace_back(std::int64_t(id));
  // Removes the list under the shared key, so that no other player takes it over after this one.
  properties.RemoveProperty(kSeenQuests);
  properties.AddProperty(kSeenQuests + playerId,
                         JsonValue(JsonValue::Record{{"Seen", ids}}).Write());
}

/// One list was for all players, once: the first to come takes it over.
void QuestState::Load(const PropertyList& properties, const std::string& playerId) {
  // Ids of the player before must not stay.
  seen_.clear();
  const JsonValue saved = JsonValue::ParseOrNull(
      properties.AsString(kSeenQuests + playerId, properties.AsString(kSeenQuests)));
  for (const JsonValue& id : saved.ListOf("Seen")) {
    const std::int64_t* number = id.As<std::int64_t>();
    // Skips entries that are not integers, and repeated ones.
    if (number && IsNew(::Quests(*number))) seen_.push_back(::Quests(*number));
  }
}
