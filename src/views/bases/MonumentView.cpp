/*
 * Turns the state of the alliance's monument into values for display and sends the request for its
 * next step. A monument update sets the item, and a change in the member list calls Refresh
 * directly, since the right to upgrade may have changed. The order inside Refresh matters:
 * ShowKind and CompletedPart read State, Level and the totals back from the members set before
 * them. RequestUpgrade is static and needs no view, so the donation form uses it as well.
 */
#include "views/bases/MonumentView.h"

#include "definitions/AllianceDefinitions.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "enums/AlliancePermissions.h"
#include "enums/Entities.h"
#include "enums/LootEventTypes.h"
#include "enums/MonumentStates.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceMember.h"
#include "model/alliance/AllianceState.h"
#include "model/bases/MonumentState.h"
#include "model/map/MapFacts.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/Monument.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"
#include "views/ClearMissing.h"

MEMBERS(MonumentView, Exists, State, Level, MaxedOut, TakesDonations, IsComplete, CanUpgrade, Next,
        Location, GuardianSouls, RequiredGuardianSouls, MonumentTokens, TargetMonumentTokens,
        GuardianLoot, IsTeleportCooldown, TeleportCooldownEndTime, ResourceTotals,
        StageCompletionFraction, Counted, ViewOnMap, InitiateUpgrade)

namespace {

// Wood 100, stone 50 and souls 30 give 150.
std::int64_t WithoutSouls(const DictionaryWithDefault<Resources, std::int64_t>& amounts) {
  std::int64_t sum = 0;
  for (const auto& [type, amount] : amounts) sum += type == Resources::Souls ? 0 : amount;
  return sum;
}

// Where nothing is needed the part is 1, which also avoids dividing by zero. There is no upper
// limit: 150 of 100 gives 1.5.
float Part(std::int64_t done, std::int64_t needed) {
  return needed <= 0 ? 1 : float(done) / float(needed);
}

// Names what CompletedPart measures in the same state, so the two must change together.
Strings CountedIn(MonumentStates state) {
  using enum MonumentStates;
  return state == ResourceDonation ? Strings::MONUMENT_COUNTS_RESOURCES
         : state == SoulDonation   ? Strings::MONUMENT_COUNTS_SOULS
         : state == Guardian       ? Strings::MONUMENT_GUARDIANS
                                   : Strings();
}

}  // namespace

void MonumentView::OnEnable() {
  OnModelUpdate();
  Listen(MonumentState::_onMonumentUpdate, &MonumentView::OnModelUpdate);
  Listen(AllianceState::OnMemberListUpdated, &MonumentView::Refresh);  // also ranks
  ItemView::OnEnable();
}

void MonumentView::OnModelUpdate() { SetItem(MonumentState::Instance->Monument); }

void MonumentView::Refresh() {
  ItemView::Refresh();
  const Monument none{Server::AllianceMonumentUpdate()};  // nothing remains of a former one
  const Monument& monument = Item() ? *Item() : none;
  Exists = monument.Exists;
  State = monument.State;
  Level = monument.Level;
  MaxedOut = monument.IsAtMaxLevel();
  TakesDonations = monument.State == MonumentStates::ResourceDonation ||
                   monument.State == MonumentStates::SoulDonation;
  const bool isDone = monument.State == MonumentStates::AllGuardiansDefeated ||
                      monument.State == MonumentStates::Completed;
  // At the highest level no further one can begin, so this stays false there although the state is
  // a finished one, and CanUpgrade with it.
  IsComplete = isDone && !MaxedOut;
  const Ref<AllianceMember>& me = AllianceState::me;
  // Also false while the player's own membership is not known.
  CanUpgrade = IsComplete && me && me->MemberPermissions[AlliancePermissions::AdvanceMonument];
  Next = !IsComplete  ? ""
         : CanUpgrade ? StringTable::GetString(Strings::MONUMENT_COMPLETE)
                      : StringTable::GetString(Strings::RESEARCH_ALLIANCE_NO_RIGHT);
  Location = monument.Location ? Vector2(*monument.Location) : Vector2();
  GuardianSouls = monument.GuardianSouls;
  MonumentTokens = monument.MonumentTokens;
  ShowTeleport(monument);
  ShowDonations(monument);
  ShowKind();
  // Must come after ShowDonations, whose totals and needs it divides.
  StageCompletionFraction = CompletedPart();
  Counted = StringTable::GetString(CountedIn(monument.State));
}

void MonumentView::ShowTeleport(const Monument& monument) {
  const DateTime now = ServerTime::CurrentTime();
  TeleportCooldownEndTime = monument.TeleportCooldownEndTime;
  // True only between the two times: with preparation ending at 12:00 and the cooldown at 18:00 it
  // holds at 15:00, but not at 12:00 sharp or from 18:00 on.
  IsTeleportCooldown = !monument.IsTeleporting && now > monument.TeleportPreparationEndTime &&
                       monument.TeleportCooldownEndTime > now;
}

/// Resources are given for the next level, souls for the present one.
void MonumentView::ShowDonations(const Monument& monument) {
  // The loop below writes only the types that are present, so those left from an earlier state are
  // dealt with first.
  ClearMissing(ResourceTotals, monument.ResourceTotals);
  for (const auto& [type, amount] : monument.ResourceTotals) ResourceTotals[type] = amount;
  // Souls are left out of both the given and the needed sum, so that the fraction compares like
  // with like.
  TotalResourceDonated = WithoutSouls(monument.ResourceTotals);
  // Without a tier the needs are 0, which Part counts as fulfilled.
  const Ref<MonumentTierDefinition> tier = monument.Tier();
  TotalResourceNeeded = tier ? WithoutSouls(monument.NextTier()->Resources) : 0;
  RequiredGuardianSouls = tier ? tier->guardians : 0;
  TargetMonumentTokens = tier ? tier->monumentTokens : 0;
  RequiredMonsterSouls = tier ? tier->Resources[Resources::Souls] : 0;
}

void MonumentView::ShowKind() {
  std::vector<ResourceAmount> loot;
  if (const Ref<EntityDefinition> kind = GameDefinitions::Entities[Entities::Monument]) {
    for (const Server::EntityLoot& one : kind->Loot) {
      // Level is the member that Refresh has just set. Of the monument's loot, only that for
      // beating a guardian at this very level is kept.
      const bool isShown =
          one.entityLevel == Level && one.lootEventType == LootEventTypes::GuardianDefeat;
      if (!isShown || !one.loot || !one.loot->resourceAmount) continue;
      loot.emplace_back(*one.loot->resourceAmount, one.loot->lootImportance);
    }
    if (const auto looks = kind->MapBuildings[Level]) PopulateImages(looks->Images);
  }
  // Assigned even when nothing was found, so that the loot of a former level does not stay.
  GuardianLoot = std::move(loot);
}

float MonumentView::CompletedPart() {
  using enum MonumentStates;
  // Each working state has its own pair of numbers: 30 of 40 souls give 0.75.
  const MonumentStates state = State;
  if (state == ResourceDonation) return Part(TotalResourceDonated, TotalResourceNeeded);
  if (state == SoulDonation) return Part(ResourceTotals[Resources::Souls], RequiredMonsterSouls);
  if (state == Guardian) return Part(GuardianSouls, RequiredGuardianSouls);
  // GuardianDefeated counts as full here, though IsComplete does not take it for the end of the
  // level.
  return state == Completed || state == AllGuardiansDefeated || state == GuardianDefeated ? 1 : 0;
}

void MonumentView::ViewOnMap() {
  MapFacts::ViewCoordinates({.DesiredFocusPoint = Location, .SelectTile = true});
  DialogSystem::CloseAllPages();
}

void MonumentView::InitiateUpgrade() { RequestUpgrade({}); }

void MonumentView::RequestUpgrade(const Callback<void()>& done) {
  const auto order = PlayerOrder::Of<Server::InitiateUpgradeMonument>();
  // While an earlier request is open this one is dropped, and its callback does not run.
  if (order.IsOpen()) return;
  // Read once before sending and again at the answer; a difference speaks for the upgrade having
  // begun. A missing monument reads as the default state, so the comparison still works.
  const auto state = [] {
    const Ref<const Monument>& monument = MonumentState::Instance->Monument;
    return monument ? monument->State : MonumentStates();
  };
  // The callback is captured by copy, because the parameter is a reference and InitiateUpgrade
  // passes a temporary that is gone before the answer.
  const auto answered = [state, before = state(), done](int, int told) {
    const int status = WithResult(told, state() != before);
    // Runs the callback only for a handled request, so the donation form stays open after a
    // refusal.
    if (IsHandled(status)) done();
    RefusalMessage::ShowIfRefused(status);
  };
  GameServer4X::Send(Server::InitiateUpgradeMonument(), order.UntilAnswered({kNoOwner, answered}));
}
