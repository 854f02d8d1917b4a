/*
 * Presents the attacks on their way to the player in three forms: a page with all of them in order
 * of arrival, a row for a single attack, and a component with only the next one and the count.
 * Page and component read SquadMovementState again when it reports a change, whereas a row derives
 * its fields from its own item. Page and row take the reveal thresholds from the same global
 * settings through ThresholdOf.
 */
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "model/bases/BaseState.h"
#include "model/bases/SquadMovement.h"
#include "model/bases/SquadMovementState.h"
#include "model/map/MapFacts.h"
#include "model/squads/Squad.h"
#include "net/NetworkItemView.h"
#include "ui/formatting/TextFormatting.h"
#include "ui/lists/DynamicListView.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"
#include "views/tiles/TileSprites.h"

namespace {

/// An attack on the player: who comes, where from and when, as far as he may know.
class IncomingAttackView : public NetworkItemView<ItemView<Ref<IncomingAttack>>> {
 public:
  Bindable<std::string> AttackerID;
  Bindable<Vector2> StartLocation, EndLocation;
  Bindable<std::string> Target;  ///< what is attacked, and where it lies
  Bindable<DateTime> StartTime, EndTime;
  Bindable<bool> Revealed;
  Bindable<bool> WillBeRevealed;  ///< later, at that time
  Bindable<DateTime> RevealedTime;
  BindableAsset<Sprite> DefendingTileIcon, AttackingTileIcon;

  void Refresh() override;

  // What buttons do.
  void ShowUnitDetails();
  void GoToDefendingTile();
  void GoToAttackingTile();
};

class IncomingAttackListView : public DynamicListView<IncomingAttackView> {};

}  // namespace

MEMBERS(IncomingAttackView, AttackerID, StartLocation, EndLocation, Target, StartTime, EndTime,
        Revealed, WillBeRevealed, RevealedTime, DefendingTileIcon, AttackingTileIcon,
        ShowUnitDetails, GoToDefendingTile, GoToAttackingTile)
MEMBERS(IncomingAttackListView)

namespace {

/// So long before the arrival the player learns who comes.
TimeSpan ThresholdOf(GlobalSettings setting) {
  // The setting is a number of whole seconds: 600 gives ten minutes, and 0 gives an empty span,
  // which the page takes to mean that there is no threshold.
  return TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsInt(setting));
}

Handle<Sprite> IconOf(const IncomingAttack::Place& place) {
  return TileSprites::GetSimpleTileIcon(place.entityType, place.entityLevel, place.terrain, 1);
}

/// The player's city or base, or else the land.
std::string NameOfTarget(const IncomingAttack& attack) {
  // The target is found by its place alone: a base counts when its location equals the end of the
  // attack's path exactly.
  const auto isThere = [&](const Base& base) { return base.Location == attack.EndLocation; };
  const std::vector<Ref<Base>> bases = BaseState::Instance->GetBases(isThere);
  if (!bases.empty()) return bases.front()->GetName(false);
  const Ref<TerrainDefinition> land = GameDefinitions::Terrains[attack.defender.terrain];
  // Terrain without a definition gives an empty name, so that Target still tells the coordinates.
  return land ? definitions::GetString(land->Labels, LabelTypes::Name) : "";
}

void LookAt(Vector2 place) { MapFacts::ViewCoordinates({.DesiredFocusPoint = place}); }

/// All attacks that are on their way to the player, and when he learns more of them.
class IncomingAttacksPage : public GuiPageContent {
 public:
  Bindable<std::vector<Ref<IncomingAttack>>> IncomingAttacks;
  Bindable<TimeSpan> CityRevealThreshold, ArkRevealThreshold;
  Bindable<bool> HasCityRevealThreshold, HasArkRevealThreshold;

 protected:
  void OnEnable() override {
    ListenWhileOpen(SquadMovementState::OnIncomingAttacksUpdated, &IncomingAttacksPage::Refresh);
    // The thresholds come from the global settings, so new definitions can change the page while
    // the attacks stay the same.
    ListenWhileOpen(GameDefinitions::_onDefinitionsUpdated, &IncomingAttacksPage::Refresh);
  }
  void OnShow(const GuiPageParameters&) override { Refresh(); }

 private:
  void Refresh() {
    std::vector<Ref<IncomingAttack>> attacks;
    for (const auto& [id, attack] : SquadMovementState::Instance->IncomingAttacks) {
      attacks.push_back(attack);
    }
    // Those who arrive first come first. The sort is stable, so attacks with the same EndTime keep
    // the order in which the loop above met them.
    std::ranges::stable_sort(attacks, {}, [](const auto& attack) { return attack->EndTime; });
    IncomingAttacks = std::move(attacks);
    CityRevealThreshold = ThresholdOf(GlobalSettings::AttackAlertThresholdSeconds);
    ArkRevealThreshold = ThresholdOf(GlobalSettings::ArkAttackAlertThresholdSeconds);
    // The flags are derived from the two fields just set, so they have to come after them. Only a
    // span above zero counts as a threshold.
    HasCityRevealThreshold = CityRevealThreshold > TimeSpan();
    HasArkRevealThreshold = ArkRevealThreshold > TimeSpan();
  }
};
MEMBERS(IncomingAttacksPage, IncomingAttacks, CityRevealThreshold, ArkRevealThreshold,
        HasCityRevealThreshold, HasArkRevealThreshold)

/// The attack that arrives first, for a warning.
class PriorityIncomingAttack : public Component {
 public:
  Bindable<Ref<IncomingAttack>> PriorityAttack;
  Bindable<int> Count;

 protected:
  void OnEnable() override {
    Listen(SquadMovementState::OnIncomingAttacksUpdated, &PriorityIncomingAttack::Refresh);
    Refresh();
  }

 private:
  void Refresh() {
    // Which attack comes next is decided by SquadMovementState and only passed on here, while
    // Count covers all incoming attacks, including this one.
    PriorityAttack = SquadMovementState::Instance->NextIncomingAttack;
    Count = int(SquadMovementState::Instance->IncomingAttacks.size());
  }
};
MEMBERS(PriorityIncomingAttack, PriorityAttack, Count)

}  // namespace

void IncomingAttackView::Refresh() {
  NetworkItemView::Refresh();
  if (!Item()) return;
  const IncomingAttack& attack = *Item();
  const bool isOnCity = attack.defender.entityType == Entities::City;
  const bool isOnArk = attack.defender.entityType == Entities::Ark;
  AttackerID = attack.AttackerId;
  StartLocation = attack.StartLocation;
  EndLocation = attack.EndLocation;
  Target = NameOfTarget(attack) + " " + TextFormatting::FormatLocation(attack.EndLocation);
  StartTime = attack.StartTime;
  EndTime = attack.EndTime;
  Revealed = attack.Revealed;
  // Only cities and arks have a threshold setting. A hidden attack on anything else therefore gets
  // false here, and no time of revelation is promised for it.
  WillBeRevealed = !attack.Revealed && (isOnCity || isOnArk);
  // Otherwise RevealedTime keeps its former value, possibly that of another attack, so it means
  // something only while WillBeRevealed is true.
  if (WillBeRevealed) {
    // For a city with a threshold of 600 seconds and an arrival at 12:00:00 this gives 11:50:00.
    // What is not a city must be an ark here, since WillBeRevealed allows only these two.
    RevealedTime =
        attack.EndTime - ThresholdOf(isOnCity ? GlobalSettings::AttackAlertThresholdSeconds
                                              : GlobalSettings::ArkAttackAlertThresholdSeconds);
  }
  DefendingTileIcon = IconOf(attack.defender);
  AttackingTileIcon = IconOf(attack.attacker);
}

void IncomingAttackView::ShowUnitDetails() {
  // The details open by the attack's ID and only once it is revealed; until then the button does
  // nothing, so the player learns no more than the row tells him.
  if (!Item() || Item()->ID.empty() || !Item()->Revealed) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_squad_overview,
                          SquadOverviewDialogParameters{.SquadId = Item()->ID}});
}

// Both buttons use the locations that the last Refresh stored in the fields, and so need no item
// of their own.
void IncomingAttackView::GoToDefendingTile() { LookAt(EndLocation); }
void IncomingAttackView::GoToAttackingTile() { LookAt(StartLocation); }
