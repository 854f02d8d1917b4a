/*
 * Presents one base to binders: its identity, hitpoints, troops, texts, pictures and loot, and
 * lets the player rename it or find it on the map. Refresh rebuilds these from the item; pushes
 * about bases, squads and cards are filtered first, so that only those touching the shown base
 * lead to one. Hitpoints also change with time, so a task can estimate them anew each second
 * between refreshes. Texts and pictures are gathered in layers before they reach the cells, later
 * layers replacing earlier ones.
 */
#include "views/bases/BaseView.h"

#include <algorithm>

#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/language/Trim.h"
#include "enums/ArkStates.h"
#include "enums/BaseSubTypes.h"
#include "enums/Entities.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/LootEventTypes.h"
#include "enums/Privacy.h"
#include "enums/Strings.h"
#include "enums/TileStates.h"
#include "model/bases/BaseState.h"
#include "model/map/MapFacts.h"
#include "model/player/PlayerState.h"
#include "model/squads/SquadState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "protocol/Bases.h"
#include "protocol/Cards.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"
#include "views/ClearMissing.h"
#include "views/bases/LocalisationUtils.h"

MEMBERS(BaseView, ShouldUpdateHitPoints, Name, PlayerId, Type, SubType, UpgradeLevel, Location,
        BaseRelationship, PrivacyType, BelongsToLocalPlayer, IsCity, IsArk, ArkState, CanRename,
        CanDeploy, AttackToRevealRaidBoss, Hitpoints, MaxHitpoints, HitpointRecoveryPerHour,
        ShowHPBar, Squads, MaxSquads, CurrentTroops, TroopsInProduction, TotalTroops, MaxTroops,
        CurrentCount, MaxCount, InitialBuildTime, AdditionalReignCost, Loot, Rename, ShowOnMap)

namespace {

constexpr std::int32_t kScaffoldBanner = CRCUtils::GenerateInt("banner_construction");

/// What the base gives for such an event depends on more than its level.
bool IsGiven(const Server::EntityLoot& loot, const Base& base) {
  using enum LootEventTypes;
  const LootEventTypes event = loot.lootEventType;
  // Monuments give for every event but the defeat of a guardian.
  if (base.Type == Entities::Monument) return event != GuardianDefeat;
  if (base.Type == Entities::Horde) {
    const int completed = PlayerState::me ? PlayerState::me->HordeLevelCompleted : 0;
    // With 5 levels completed, hordes up to level 5 no longer give their first-defeat loot, while
    // level 6 still does. Without a local player, 0 counts as completed.
    if (event == HordeFirstDefeat && completed >= base.UpgradeLevel) return false;
    // Subtype 0 on the loot fits hordes of any subtype.
    return loot.subType == 0 || loot.subType == base.SubType;
  }
  if (!base.IsDebrisTower()) return true;
  if (event == FirstCapture) return !base.HasDebrisTowerBeenCaptured;
  const bool isGuarded =
      base.SubType == GameDefinitions::BaseSubTypeValues[BaseSubTypes::DebrisTowerGuardian] &&
      base.IsAllied();
  // An allied guardian tower gives nothing for a complete capture; any other debris tower gives
  // nothing for a guardian's defeat.
  return event != (isGuarded ? CompleteCapture : GuardianDefeat);
}

/// Every kind of raid boss has pictures of its own, where there is a banner among them.
ImageMap OwnPictures(const ImageMap& images, const Base& base) {
  if (base.Type != Entities::RaidBoss || !images.ContainsKey(ImageTypes::Banner)) return images;
  const std::string suffix = Format("_{0}", base.SubType);
  // The definition's map must stay as it is, so the new ids go into a copy.
  ImageMap own = images;
  for (const auto& [type, id] : images) {
    // The old id goes in along with the suffix, so the new id depends on both the picture and the
    // subtype; subtype 3 adds "_3".
    own.Set(type, CRCUtils::GenerateInt(suffix, CRCUtils::Case::Upper, std::uint32_t(id)));
  }
  return own;
}

}  // namespace

void BaseView::OnEnable() {
  NetworkItemView::OnEnable();
  Listen(BaseState::_onUpdateBaseStates, &BaseView::BaseStateUpdated);
  Listen(SquadState::_onUpdateSquadStates, &BaseView::SquadStateUpdated);
  Listen(CardInventoryState::_onUpdateInventoryState, &BaseView::CardStateUpdated);
  // The flag is read only here, so setting it later starts nothing until the view is enabled
  // again.
  if (ShouldUpdateHitPoints) refreshHitPoints_ = StartTask(TimedUpdate());
}

void BaseView::OnDisable() {
  // The task loops without end, so it has to be stopped here.
  refreshHitPoints_.Stop();
  NetworkItemView::OnDisable();
}

Task BaseView::TimedUpdate() {
  for (;;) {
    RefreshHitPoints();
    co_await Seconds(1);
  }
}

void BaseView::BaseStateUpdated(const Server::UpdateBaseStates& update) {
  if (!Item()) return;
  const auto record = std::ranges::find(update.bases, Item()->ServerId, &Server::Base::baseId);
  if (record == update.bases.end()) return;
  const Ref<Base> base = BaseState::Instance->GetBase(Item()->ServerId);
  // If BaseState still holds the very object shown, its values have changed in place and a refresh
  // will do. Otherwise what it holds now becomes the item.
  if (base == Item()) return Refresh();
  SetItem(base);
}

void BaseView::SquadStateUpdated(const Server::UpdateSquadStates& update) {
  if (!Item()) return;
  const auto isHere = [&](const Server::Squad& squad) { return squad.baseId == Item()->ServerId; };
  if (std::ranges::any_of(update.squads, isHere)) Refresh();
}

void BaseView::CardStateUpdated(const Server::UpdateInventoryState& update) {
  if (!Item()) return;
  const std::vector<std::string>& squads = Item()->OwnedSquadIds;
  // A card is tied to the base only through its squad, hence the search among the squads that the
  // base owns.
  const auto isHere = [&](const Server::Card& card) {
    return std::ranges::find(squads, card.squadId) != squads.end();
  };
  if (std::ranges::any_of(update.cardsAdded, isHere)) Refresh();
}

void BaseView::Refresh() {
  NetworkItemView::Refresh();
  if (!Item()) return ShowNothing();
  const Base& base = *Item();
  Type = base.Type;
  SubType = base.SubType;
  UpgradeLevel = base.UpgradeLevel;
  Location = base.Location;
  PlayerId = base.PlayerId;
  // The same form of the name that Rename compares with.
  Name = base.GetName(false);
  IsCity = base.IsCity();
  IsArk = base.IsArk();
  // Rename checks this cell too, so it decides whether a new name is sent at all.
  CanRename = base.IsArk();
  CanDeploy = base.CanDeploy();
  PrivacyType = base.PrivacyType;
  BaseRelationship = base.Relationship();
  // What counts is whether BaseState holds a base with this id, whichever object is shown.
  BelongsToLocalPlayer = bool(BaseState::Instance->GetBase(base.ServerId));
  AttackToRevealRaidBoss = base.Type == Entities::RaidBoss && base.SubType == 0;
  // Must be set before RefreshHitPoints, which compares with it to decide on the bar.
  MaxHitpoints = base.GetMaxHitpoints();
  HitpointRecoveryPerHour = base.GetHitpointRecoveryPerHour();
  RefreshHitPoints();
  ShowTroops(base);
  InitialBuildTime = TimeSpan::FromSeconds(base.InitialBuildTimeSeconds);
  CurrentCount = BaseState::Instance->GetAmountOfBaseType(base.Type);
  MaxCount = base.Definition ? base.Definition->maxInstances : 0;
  ShowLooks(base);
  ShowLoot(base);
}

/// What only makes sense with a base keeps its value.
void BaseView::ShowNothing() {
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(Images);
  LootPerEvent.Clear();
  Loot.SetListValue({});
  Name = PlayerId = "";
  Type = Entities::None;
  Location = Vector2();
  CanRename = CanDeploy = IsCity = IsArk = ShowHPBar = false;
  for (Bindable<int>* figure :
       {&UpgradeLevel, &Hitpoints, &MaxHitpoints, &MaxSquads, &CurrentTroops, &TroopsInProduction,
        &TotalTroops, &MaxTroops, &CurrentCount, &MaxCount}) {
    *figure = 0;
  }
  HitpointRecoveryPerHour = 0;
  Squads = std::vector<Ref<Squad>>();
}

void BaseView::RefreshHitPoints() {
  if (!Item()) return;
  // Rounded down, so 99.6 of 100 shows as 99 and keeps the bar; it hides at 100, and also below 0.
  Hitpoints = ToInt(std::floor(Item()->GetEstimatedHitpoints()));
  ShowHPBar = Hitpoints >= 0 && Hitpoints < MaxHitpoints;
}

void BaseView::ShowTroops(const Base& base) {
  const StateFacts::Troops troops = base.GetTroops();
  CurrentTroops = troops.count;
  TroopsInProduction = troops.inProduction;
  // 30 troops present and 20 in production give 50.
  TotalTroops = troops.count + troops.inProduction;
  MaxTroops = base.GetMaxTroops();
  // Has to be set before the count below, which reads this cell.
  Squads = SquadState::Instance->GetSquadsInBase(base.ServerId);
  const auto isEmpty = [](const Ref<Squad>& squad) { return squad->SquadCards.empty(); };
  // Counts the squads that hold cards: 5 squades, 2 of them empty, give 3.
  MaxSquads = int(Squads->size() - std::size_t(std::ranges::count_if(*Squads, isEmpty)));
}

/// Its kind's, then those of its level and state on top. Each cell is set once: most pushes change
/// none of them.
void BaseView::ShowLooks(const Base& base) {
  DictionaryWithDefault<LabelTypes, std::string> texts;
  ImageMap pictures;
  const auto addTexts = [&](const LabelMap& more) {
    for (const auto& [type, id] : more) texts.Set(type, StringTable::GetString(id));
  };
  const auto addPictures = [&](const ImageMap& more) {
    for (const auto& [type, id] : OwnPictures(more, base)) pictures.Set(type, id);
  };
  // Reset first, since a base without a definition or without an entry for its level sets no cost
  // below.
  AdditionalReignCost = 0;
  if (base.Definition) {
    const EntityDefinition& kind = *base.Definition;
    const Ref<MapBuildingDefinition> level = kind.MapBuildings[base.UpgradeLevel];
    addPictures(kind.Images);
    addTexts(kind.Labels);
    // Added after the kind's labels, so these win where both have a text of the same type.
    if (level) addTexts(level->InSubState(base.UpgradeLevel, base.SubType).Labels);
    if (level) AdditionalReignCost = level->reignCost;
    if (!level && base.Type == Entities::Scaffold) {
      // Replaces the kind's own banner, but the pictures added below can still replace this one.
      pictures.Set(ImageTypes::Banner, kScaffoldBanner);
    }
    // Pictures come from a lookup of their own, so they do not depend on the entry above being
    // found.
    if (const auto looks = kind.GetMapBuildingAtLevel(base.UpgradeLevel, true)) {
      addPictures(looks->InSubState(base.UpgradeLevel, base.SubType).Images);
    }
  }
  if (base.IsArk()) {
    ArkState = base.ArkState();
    if (const auto state = GameDefinitions::ArkStateDefinitions[ArkState]) addTexts(state->Labels);
    // Takes the place of any description that the layers before have given.
    texts.Set(LabelTypes::Description,
              LocalisationUtils::LocaliseArkState(ArkState, base.Location,
                                                  base.Task ? &*base.Task : nullptr)
                  .ToString());
    // Comes last, so that an upgrade overrides both the state and the description of the ark.
    if (base.IsUpgrading()) {
      const std::string& upgrading = StringTable::GetString(Strings::BUILDING_STATE_UPGRADING);
      for (const LabelTypes text : {LabelTypes::State, LabelTypes::Description}) {
        texts.Set(text, upgrading);
      }
    }
  }
  BindingUtils::Populate(Labels, texts);
  ClearMissing(Labels, texts);  // the former base may have had more
  PopulateImages(pictures);
  ClearMissing(Images, pictures);
}

void BaseView::ShowLoot(const Base& base) {
  LootPerEvent.Clear();
  std::vector<ResourceAmount> all;
  if (base.Definition) {
    for (const Server::EntityLoot& loot : base.Definition->Loot) {
      // The definition lists loot for its various levels: for a base of level 5, an entry for
      // level 4 is skipped.
      if (loot.entityLevel != base.UpgradeLevel || !loot.loot || !IsGiven(loot, base)) continue;
      if (!loot.loot->resourceAmount) continue;
      all.emplace_back(*loot.loot->resourceAmount, loot.loot->lootImportance);
      // The amount goes into the flat list and, as a copy, under its event, so both show the same
      // loot.
      LootPerEvent[loot.lootEventType].push_back(all.back());
    }
  }
  Loot = std::move(all);
}

void BaseView::Rename(const std::string& newName) {
  const std::string name(Trim(newName));
  // CanRename is tested first because ShowNothing turns it off, which keeps a missing item from
  // being dereferenced. An empty or unchanged name sends nothing; Name is marked as changed so
  // that binders take up the present name again in place of the typed one.
  if (!CanRename || name.empty() || name == Item()->GetName(false)) return Name.MarkChanged();
  // Id and name are captured by value, because the view may show another base by the time the
  // answer comes.
  GameServer4X::Send(Server::RequestRenameBase{.baseId = Item()->ServerId, .name = name},
                     {this, [this, name, id = Item()->ServerId](int, int told) {
                        const Ref<Base> now = BaseState::Instance->GetBase(id);
                        // The outcome takes into account whether the base already bears the new
                        // name, besides the status that was reported.
                        const int status = WithResult(told, now && now->GetName(false) == name);
                        RefusalMessage::ShowIfRefused(status);
                        if (!IsHandled(status)) Name.MarkChanged();
                      }});
}

void BaseView::ShowOnMap() {
  if (!Item()) return;
  // Asks the item for its location now instead of using the cell from the last refresh.
  MapFacts::ViewCoordinates({.DesiredFocusPoint = Item()->LiveLocation(), .SelectTile = true});
  DialogSystem::CloseAllPages();
}
