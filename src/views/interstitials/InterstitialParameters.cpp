/*
 * Chooses the parameters that a pop-up's dialog is opened with, and judges whether the pop-up is
 * outdated or still waits for its event. The three public functions switch on the interstitial's
 * type and read the optional server records in its Data; the helpers turn those records into
 * client objects, mostly by looking up ids in the shared state singletons. ParametersOf
 * dereferences some records that only IsStale checks, so IsStale must have returned false for the
 * same interstitial before it is called.
 */
#include "views/interstitials/InterstitialParameters.h"

#include "definitions/GameDefinitions.h"
#include "definitions/InterstitialDefinitions.h"
#include "definitions/QuestDefinitions.h"
#include "enums/EventStates.h"
#include "enums/InterstitialTypes.h"
#include "enums/LabelTypes.h"
#include "model/events/EventDialogParameters.h"
#include "model/events/EventState.h"
#include "model/heroes/CraftingPageParameters.h"
#include "model/heroes/EquipmentState.h"
#include "model/interstitials/Interstitial.h"
#include "model/interstitials/InterstitialsDialogParameters.h"
#include "model/player/PlayerState.h"
#include "model/quests/QuestCompleteDialogParameters.h"
#include "model/quests/QuestState.h"
#include "model/store/StoreBundleState.h"
#include "model/store/StoreDialogParameters.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/TypePageParameters.h"

namespace {

using Data = Server::Interstitial;

/// None while the client does not know it.
Ref<EventItem> EventOf(const Data& data) {
  const auto known = [](const std::string& id) { return EventState::Instance->Events[id]; };
  // A new-event record with event data wins: the milestone is then not looked at, even if the
  // client doesn't know the new event's id.
  if (data.newEventStartedData && data.newEventStartedData->eventData) {
    return known(data.newEventStartedData->eventData->eventId.value_or(""));
  }
  if (!data.eventMilestoneData || !data.eventMilestoneData->milestoneData) return {};
  const auto& participation = data.eventMilestoneData->milestoneData->participation;
  return participation ? known(participation->eventId) : nullptr;
}

GuiPageParameters EventProgressParameters(const Data& data) {
  const Ref<EventItem> event = EventOf(data);
  // For a milestone record, an event found here also proves that milestoneData and participation
  // are set, since EventOf took the id from them. The lines below rely on that.
  if (!event) return {};
  const Server::UpdateEventMilestone& milestone = *data.eventMilestoneData->milestoneData;
  if (!milestone.progressReward) {
    return EventProgressDialogParameters{event, milestone.rank, milestone.participation->score};
  }
  // One deed may win several medals, with a pop-up for each.
  const std::int64_t won = milestone.rewardThreshold;
  // With a progress reward the rank is passed as 0 and the threshold stands in for the score. With
  // a threshold of 500 and a score of 1200 the dialog gets 500, so each pop-up names its own
  // medal; with a threshold of 0 it gets 1200.
  return EventProgressDialogParameters{event, 0, won > 0 ? won : milestone.participation->score};
}

GuiPageParameters PurchaseParameters(const Data& data) {
  StorePurchaseResultDialogParameters result{
      .Source = StorePurchaseResultDialogParameters::From::RealMoney};
  // Without a result the dialog still opens as a real-money purchase, just with no cards or
  // resources listed.
  if (data.IAPCompletionResultData && data.IAPCompletionResultData->data) {
    const Server::StoreBundlePurchaseResult& bought = *data.IAPCompletionResultData->data;
    result.CardIds = bought.cardIds;
    for (const Server::ResourceAmount& gained : bought.resources) {
      result.ResourcesGained.emplace_back(gained);
    }
  }
  return result;
}

// Only debris tower spawns carry a location; for the rest this is a default Vector2.
Vector2 PlaceOf(const Data& data) {
  if (!data.debrisTowerSpawnData || !data.debrisTowerSpawnData->location) return {};
  const Server::Coord& place = *data.debrisTowerSpawnData->location;
  return {float(place.x), float(place.y)};
}

// Gives a copy, or a default record where there is none, so that callers can read through nested
// optional records without a check at each level.
template <class Record>
Record ValueOf(const OptionalRecord<Record>& record) {
  return record ? *record : Record();
}

/// The reward of that quest, if it is known at all; or the player is about to.
bool IsCollected(const Server::Quest& quest) {
  // A quest without a definition counts as collected, because nothing could be shown for it.
  if (quest.claimed || !GameDefinitions::Quests[quest.questId]) return true;
  const Ref<Quest> now = QuestState::Instance->Quests[quest._id];
  // The server's record dates from when the pop-up was made, so the player's current quest is
  // asked too. A claim that is still open counts as collected; a quest that the state doesn't hold
  // does not.
  return now && (now->Claimed || QuestState::ClaimOf(*now).IsOpen());
}

/// The piece that the forge has finished, as long as the player has it.
Ref<Equipment> MadeBy(const Data& data) {
  // Only the first id is looked up, even if the record lists several. An empty list gives null,
  // just like a piece that the player no longer has.
  const std::vector<std::string> ids = ValueOf(data.craftingData).equipmentIds;
  return ids.empty() ? nullptr : EquipmentState::Instance->HeroEquipment[ids.front()];
}

/// The alliance that had let the player in.
bool HasLeft(const Data& data) {
  // A missing record at either level ends as an empty id, which counts as not having left. So does
  // a player who isn't loaded yet.
  const std::string id = ValueOf(ValueOf(data.allianceData).allianceInfo).allianceId.value_or("");
  return !id.empty() && PlayerState::me && PlayerState::me->AllianceId != id;
}

}  // namespace

bool LacksEvent(const Interstitial& interstitial) {
  switch (interstitial.Type()) {
    using enum InterstitialTypes;
    case NewEvent:
    case EventMilestone:
    case EventEnd:
      // Asks the state anew at each call, so the answer turns false once the event arrives.
      return !EventOf(interstitial.Data);
    default:
      return false;
  }
}

bool IsStale(const Interstitial& interstitial) {
  const Data& data = interstitial.Data;
  switch (interstitial.Type()) {
    using enum InterstitialTypes;
    case VIPLevelUp:
      return !PlayerState::me || !PlayerState::me->IsVip;
    case SpecialQuestComplete:
    case CastleQuestComplete:
      // The order matters: IsCollected gets the quest dereferenced, so both null checks must come
      // first.
      return !data.questCompletionData || !data.questCompletionData->quest ||
             IsCollected(*data.questCompletionData->quest);
    case CraftingComplete:
      // Before the equipment has been told, a missing piece proves nothing, so the pop-up is kept
      // until then.
      return EquipmentState::Instance->AreTold && !MadeBy(data);
    case JoinedAlliance:
      return HasLeft(data);
    case StorePromotion:
      // Stale as well once the bundle is gone from the store's state. ParametersOf reads this
      // record unchecked and relies on the test here.
      return !data.newStoreEventStartedData ||
             !StoreBundleState::Instance
                  ->StoreBundles[data.newStoreEventStartedData->storeBundleId];
    case NewEvent:
      // A known event decides alone, by whether it is finished. An unknown one falls through to
      // the test that milestones and ended events share.
      if (const Ref<EventItem> event = EventOf(data)) {
        return event->EventData.eventState == EventStates::Finished;
      }
      [[fallthrough]];
    case EventMilestone:
    case EventEnd:  // it has closed meanwhile
      // An unknown event is stale only once the events have been told; until then it may still
      // turn up, which LacksEvent reports. A finished event that is still known is not stale here,
      // since its result is yet to be shown.
      return EventState::Instance->AreTold && !EventOf(data);
    case Broadcast:
      return !data.broadcastData || !data.broadcastData->broadcastDefinition;
    default:
      return false;
  }
}

GuiPageParameters ParametersOf(const Interstitial& interstitial,
                               const InterstitialDefinition& definition) {
  const Data& data = interstitial.Data;
  // What the general interstitial dialogs have in common. Cases with a dialog of their own leave
  // it unused.
  const InterstitialsDialogParameters shared{.type = interstitial.Type(),
                                             .message = interstitial.Message,
                                             .labels = definition.Labels,
                                             .images = definition.Images};
  switch (interstitial.Type()) {
    using enum InterstitialTypes;
    case AllianceAdvert:
      return BooleanPageParameters{true};
    case VIPLevelUp:
      if (!data.vipLevelUpData) return {};
      return VipRewardsParameters{data.vipLevelUpData->newLevel, data.vipLevelUpData->oldLevel};
    case NewEvent:
      // The event is null here if the client doesn't know it; LacksEvent tells so beforehand.
      return EventDetailsDialogParameters{EventOf(data), EventDetailTab::Rewards};
    case EventMilestone:
    case EventEnd:
      return EventProgressParameters(data);
    case CraftingComplete:
      return CraftingCompleteDialogParameters{.EquipmentIds =
                                                  ValueOf(data.craftingData).equipmentIds};
    case StorePromotion:
      return StoreBundlePromotionDialogParameters{
          StoreBundleState::Instance->StoreBundles[data.newStoreEventStartedData->storeBundleId]};
    case IAPSuccess:
      return PurchaseParameters(data);
    case SpecialQuestComplete:
    case CastleQuestComplete:
      // Builds a new Quest from the server's record instead of taking the one in QuestState, so
      // the dialog shows the quest as it was reported.
      return QuestCompleteDialogParameters{New<Quest>(*data.questCompletionData->quest)};
    case Maintenance:
    case GameUpdate:
      return GeneralInfoDialogParameters{.headingText = definition.Labels[LabelTypes::Name],
                                         .infoText = interstitial.Message};
    case Broadcast:
      return BroadcastInterstitialsDialogParameters{
          New<BroadcastDefinition>(*data.broadcastData->broadcastDefinition)};
    case JoinedAlliance:
      // A missing record becomes a default one here and in the similar cases below, so the dialog
      // opens with the shared texts and images alone.
      return AllianceInterstitialsDialogParameters{shared, ValueOf(data.allianceData)};
    case SubjugationSuccess:
      return SubjugationSuccessInterstitialsDialogParameters{shared,
                                                             ValueOf(data.subjugationSuccessData)};
    case LevelUp:
    case HeroCaptured:
    case HeroSlain:
    case HeroShamed:
    case PlayerSubjugated:
    case AllianceSubjugated:
    case AlliesCanFree:
    case SelfCanFree:
    case AllianceFreedom:
    case PlayerFreedom:
    case AllianceMerged:
      return PlayerInterstitialsDialogParameters{shared, ValueOf(data.subjugationData)};
    case MonsterVariantReceived:
    case VIPDailyStreakNearMiss:
    case VIPDailyStreak:
    case NewbieMilestone:
    case AdvancedMilestone:
    case DebrisSpawn:
    case DebrisHeld:
    case DebrisCaptured:
    case DebrisDespawned:
    case MonumentState:
    case MonumentRaided:
      // The place is set only if debris spawn data came along; the other types here pass a default
      // one.
      return SmallInterstitialsDialogParameters{shared, PlaceOf(data)};
    default:
      // A type that isn't listed gets empty parameters, so a new type needs a case above to show
      // its data.
      return {};
  }
}
