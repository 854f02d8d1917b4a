/*
 * Shows one requirement with its name, picture, progress and whether it is met, and takes the
 * player to where it can be fulfilled. Refresh() computes the counts first, then lets one of the
 * Show methods fill in texts and pictures by kind, and ends with the short text in Needed. While
 * the view is active, each refresh starts a delayed task that calls the next one, so the numbers
 * keep up with the game. IsMet() needs no view, and the list uses it to leave out what is already
 * met.
 */
#include "views/requirements/RequirementView.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "definitions/QuestDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/CRCUtils.h"
#include "enums/Entities.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/arena/ArenaState.h"
#include "model/entities/EntityState.h"
#include "model/player/PremiumPrice.h"
#include "model/player/PrerequisiteProgress.h"
#include "texts/Language.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "views/quests/QuestNavigation.h"

MEMBERS(RequirementView, PrerequisiteType, Resource, Entity, Target, Current, SingularCost,
        CurrentLevel, Level, Needed, RequirementMet, IsResourceRequirement, IsMonsterNest,
        HideLabel, ResourceClass, CanGotoRequirement, Purchasable, GoToRequirement)
MEMBERS(RequirementListView, filterOutMetRequirements)

namespace {

// Those that were filled together refresh one after the other.
constexpr double kLeastDelay = 0.8, kSpread = 2, kStep = 0.07;
// Shared by all requirement views and kept within 0 and 1 by NextDelay().
Global<double> stagger;

double NextDelay() {
  // From 0, the delays are 0.8, 0.94 and 1.08 seconds and so on, always below 2.8. The remainder
  // wraps round: after 0.98 comes 0.05, not 1.05.
  const double delay = kLeastDelay + kSpread * stagger;
  stagger = std::fmod(stagger + kStep, 1);
  return delay;
}

int HighestLevel(const Prerequisite& needed) {
  const EntityState& state = *EntityState::Instance;
  // The type is the narrower condition and wins over the tag. With neither, the highest level of
  // any entity counts.
  if (needed.entityType != Entities()) return state.HighestEntityLevel(needed.entityType);
  if (needed.entityTag != EntityTags()) return state.HighestEntityLevel(needed.entityTag);
  return state.HighestEntityLevel();
}

/// None of them may exist.
bool MustGo(const Prerequisite& needed) {
  // A needed level of 0 means the same as a removal, so both kinds are met by a count of 0 and
  // show the same text.
  return needed.prerequisiteType == PrerequisiteTypes::EntityRemoval ||
         (needed.prerequisiteType == PrerequisiteTypes::EntityLevel && needed.level == 0);
}

/// What is needed, where it names nothing that has a name of its own.
Strings NameOf(PrerequisiteTypes type) {
  switch (type) {
    using enum PrerequisiteTypes;
    case QuestCompletion:
      return Strings::REQUIREMENT_QUEST;
    case TotalMonsterCount:
      return Strings::REQUIREMENT_TROOPS;
    case SquadMonsterCount:
      return Strings::REQUIREMENT_SQUAD_TROOPS;
    case MonsterLevel:
      return Strings::MENU_MONSTERS;
    case CommanderLevel:
      return Strings::MENU_COMMANDERS;
    case MonsterSkillLevel:
    case SkillSlotLevel:
      return Strings::MENU_SKILLS;
    case AllianceMembership:
      return Strings::REQUIREMENT_ALLIANCE;
    case CaptureLand:
      return Strings::REQUIREMENT_LAND;
    case ReleaseLand:
      return Strings::REQUIREMENT_LAND_RELEASED;
    case ConquerorLevel:
      return Strings::MENU_HERO;
    case EventReward:
      return Strings::REQUIREMENT_EVENT_REWARD;
    case CaptureMapBuilding:
    case ConquerMapBuilding:
    case BaseLevel:
      return Strings::REQUIREMENT_PLACES;
    case ConstructLegalUnits:
      return Strings::REQUIREMENT_SQUADS;
    case AssignLevelUpPoints:
      return Strings::REQUIREMENT_LEVEL_POINTS;
    case PerformEnhanceSynthesis:
      return Strings::SKILL_ENHANCE;
    case PerformAcquireSynthesis:
      return Strings::SKILL_ACQUIRE;
    case PerformResearchSynthesis:
      return Strings::MENU_RESEARCH;
    case PlayerStats:
      return Strings::REQUIREMENT_DEEDS;
    case CardsOpened:
      return Strings::REQUIREMENT_CARDS;
    case AllianceEngagements:
      return Strings::REQUIREMENT_ALLIANCE_BATTLES;
    case HordesDefeated:
      return Strings::REQUIREMENT_HORDES;
    case PlayerRenamed:
      return Strings::REQUIREMENT_NAME;
    case FTUEType:
      return Strings::REQUIREMENT_LESSON;
    // Kinds without a case get NONE, among them those that Refresh() shows by other methods, and
    // MonumentLevel, which takes its name from the monument's definition.
    default:
      return Strings::NONE;
  }
}

}  // namespace

bool RequirementView::IsMet(const Prerequisite& requirement) {
  const int count = PrerequisiteProgress::CurrentCount(requirement);
  // The comparison turns round for what must go: one left is too many. Otherwise 5 of 5 or more
  // will do, and 4 will not.
  return MustGo(requirement) ? count == 0 : count >= PrerequisiteProgress::TargetCount(requirement);
}

void RequirementView::OnDisable() {
  // Without this the waiting task would go on refreshing a view that is no longer shown.
  next_.Stop();
  ItemView::OnDisable();
}

/// Some kinds have fewer texts and pictures than others, or none.
void RequirementView::OnItemChanged() {
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(Images);
  // Goes together with the clearing above. ShowEntity() skips the filling when it believes the
  // same entity is still shown, and the emptied texts would then stay empty.
  shownEntity_ = {};
}

void RequirementView::Refresh() {
  // Refresh() can also be called from outside while a task is waiting. Stopping it first keeps a
  // single chain of refreshes instead of adding one with every call.
  next_.Stop();
  ItemView::Refresh();
  const Prerequisite& needed = Item();
  using enum PrerequisiteTypes;
  const ::PrerequisiteTypes type = needed.prerequisiteType;
  PrerequisiteType = type;
  Resource = needed.resource;
  Entity = needed.entityType;
  IsResourceRequirement = type == ResourceAmount || type == Wisdom;
  Target = PrerequisiteProgress::TargetCount(needed);
  Current = PrerequisiteProgress::CurrentCount(needed);
  SingularCost = needed.SingularCost;
  // Must be set before the Show methods, which derive CanGotoRequirement and the text in Needed
  // from it.
  RequirementMet = IsMet(needed);
  // Reset each time, since the Show methods only set what concerns their own kind, and a view may
  // have shown another kind before.
  CanGotoRequirement = HideLabel = IsMonsterNest = false;
  Purchasable = true;
  const bool isEntity = type == EntityLevel || type == EntityRemoval;
  CurrentLevel = isEntity ? HighestLevel(needed) : 0;
  // Resources get 0, so that ShowNeeded() shows their amounts and not a level.
  Level = IsResourceRequirement ? 0 : needed.level;
  if (isEntity) {
    ShowEntity();
  } else if (type == Campaign) {
    ShowCampaign();
  } else if (type == ResourceAmount) {
    ShowResource(needed.resource);
  } else if (type == Wisdom) {
    ShowResource(Resources::Wisdom);
    // Has to follow ShowResource(), which sets all three by its own rules; wisdom can neither be
    // bought nor gone to from here.
    CanGotoRequirement = HideLabel = Purchasable = false;
  } else {
    ShowOther();
  }
  ShowNeeded();
  // An inactive view starts no new task, which ends the chain.
  if (ActiveAndEnabled()) next_ = StartTask(RefreshAfterSeconds(NextDelay()));
}

Task RequirementView::RefreshAfterSeconds(double seconds) {
  co_await Seconds(seconds);
  // Refresh() begins by stopping next_, which at this point is the very task that is running.
  // Letting go of the handle first keeps it from stopping itself.
  next_ = {};
  Refresh();
}

void RequirementView::ShowCampaign() {
  const Ref<ArenaCampaign> campaign = ArenaState::Instance->Campaigns[Item().campaignId];
  // An unknown campaign has an empty name, but still the common picture.
  Labels[LabelTypes::Name] =
      campaign ? definitions::GetString(campaign->Label, LabelTypes::Name) : "";
  constexpr std::int32_t kPicture = CRCUtils::GenerateInt("arena_campaign");
  Images[ImageTypes::Icon].SetCRC(kPicture);
  Images[ImageTypes::Main].SetCRC(kPicture);
}

void RequirementView::ShowOther() {
  const Prerequisite& needed = Item();
  const bool isMonument = PrerequisiteType == PrerequisiteTypes::MonumentLevel;
  // The general name comes first, so that it remains when none of the definitions below is found.
  Labels[LabelTypes::Name] = StringTable::GetString(NameOf(PrerequisiteType));
  const auto showNamed = [this](const auto& definition) {
    if (!definition) return;
    PopulateLabels(definition->Labels);
    PopulateImages(definition->Images);
  };
  // A monument requirement is looked up by the monument itself and not by the entity type it
  // carries.
  showNamed(GameDefinitions::Entities[isMonument ? Entities::Monument : needed.entityType]);
  showNamed(GameDefinitions::Monsters[needed.monsterId]);
  showNamed(GameDefinitions::Commanders[needed.commanderId]);
  showNamed(GameDefinitions::Quests[needed.questId]);
  FillIcon();
}

void RequirementView::ShowResource(Resources type) {
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[type];
  // This and the next line come before the check for a definition, so both hold for a resource
  // without one.
  CanGotoRequirement = !RequirementMet && QuestNavigation::HasPlace(Item());
  Purchasable = PremiumPrice::Exists(type);
  if (!definition) return;
  PopulateLabels(definition->Labels);
  PopulateImages(definition->Images);
  ResourceClass = definition->behaviour;
  HideLabel = definition->hideLabel;
}

void RequirementView::ShowEntity() {
  const Prerequisite& needed = Item();
  const Ref<EntityDefinition> definition = GameDefinitions::Entities[needed.entityType];
  const Ref<EntityTagDefinition> tag = GameDefinitions::EntityTags[needed.entityTag];
  IsMonsterNest = definition && definition->IsMonsterNest();
  // Worked out on every refresh, ahead of the early return below, because it changes with the
  // player's progress while the texts do not. A requirement with only a tag has no definition and
  // so no way to go.
  CanGotoRequirement = definition && !RequirementMet;

  const Languages language = Language::GetLanguage(LanguagePurpose::UI);
  // Texts and pictures are filled again only when the entity, the needed level or the language has
  // changed. A requirement with only a tag never counts as shown and is filled every time.
  const bool isShown = definition && definition == shownEntity_ && needed.level == shownLevel_ &&
                       language == shownLanguage_;
  if (isShown) return;
  shownEntity_ = definition;
  shownLevel_ = needed.level;
  shownLanguage_ = language;
  if (definition) {
    // May be null, for a level of 0 for example; the entity's own labels and images then stand
    // alone.
    const Ref<EntityUpgradeDefinition> level = definition->Upgrades[needed.level];
    PopulateLabels(definition->Labels);
    if (level) PopulateLabels(level->Labels);
    PopulateImages(definition->Images, level ? level->Images : ImageMap());
    // With both an entity and a tag, the entity gives the name and the tag's name goes into the
    // state.
    if (tag) Labels[LabelTypes::State] = definitions::GetString(tag->Labels, LabelTypes::Name);
  } else if (tag) {
    PopulateLabels(tag->Labels);
    PopulateImages(tag->Images);
  }
  FillIcon();
}

void RequirementView::FillIcon() {
  BindableAsset<Sprite>& icon = Images[ImageTypes::Icon];
  // Three steps: the icon itself, else the main picture, else the default sprite, so the icon does
  // not stay empty.
  if (icon.Value()) return;
  icon = Images[ImageTypes::Main].Value();
  if (!icon.Value()) icon.SetCRC(CRCUtils::DefaultSprite);
}

void RequirementView::ShowNeeded() {
  // The first case that fits wins, so Refresh() calls this last, when all its values are set. A
  // needed level gives "Level 5", a resource still missing "8,200 / 12,400", and one that is met
  // just "12,400". Other kinds show counts only for a target above 1, since "0 / 1" would say no
  // more than RequirementMet.
  Needed = MustGo(Item()) ? StringTable::GetString(Strings::REQUIREMENT_REMOVAL)
           : Level > 0    ? Format(StringTable::GetString(Strings::REQUIREMENT_LEVEL), *Level)
           : IsResourceRequirement && RequirementMet ? Format("{0:N0}", *Target)
           : IsResourceRequirement || Target > 1     ? Format("{0:N0} / {1:N0}", *Current, *Target)
                                                     : "";
}

void RequirementView::GoToRequirement() {
  // A copy, because the page that holds this view may close before the requirement is used.
  const Prerequisite needed = Item();
  const Handle<RequirementOwner> owner = Object().GetInParents<RequirementOwner>();
  const Ref<::Entity> upgraded = owner ? owner->UpgradedEntity() : nullptr;
  // The store closes when nothing is missing any more, and the upgrade's dialog is there again.
  const bool comesBack = upgraded && needed.prerequisiteType == PrerequisiteTypes::ResourceAmount &&
                         needed.resource != Resources::CrystalTickets;
  if (!comesBack) DialogSystem::CloseCurrentPage();
  QuestNavigation::ShowMe(needed, upgraded);
}

bool RequirementListView::IncludeItem(const Prerequisite& requirement) {
  return !filterOutMetRequirements || !RequirementView::IsMet(requirement);
}
