/*
 * Shows lines of costs, rewards and loot, each a resource type with an amount and a level. When a
 * cost or loot view gets a new item it clears its old texts; its Refresh then looks the type up in
 * the game definitions, fills the bound fields, copies the definition's texts and images, and last
 * of all writes the item's effect into the copied texts. Views that show the player's stock
 * refresh again when PlayerState reports a change of resources, while loot views go by the
 * definitions alone.
 */
#include "views/resources/ResourceView.h"

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Format.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/LootCategories.h"
#include "enums/ResourceClasses.h"
#include "model/events/EventState.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "model/rewards/LootDialogParameters.h"
#include "texts/StringTable.h"
#include "ui/formatting/TimeFormatting.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/actions/ButtonHandler.h"

MEMBERS(ResourceView, Amount, Level, CurrentAmount, MaxAmount, Headroom, Duration, CanAfford,
        HideLabel, HasEvent, Event)
MEMBERS(ResourceListView)
MEMBERS(ResourceListDialog, ResourceList)
MEMBERS(CurrentResourceView, resourceType, Amount)
MEMBERS(ResourceLootView, Type, Level, MaxAmount, Class, Category, ShowDetail)
LIST(ResourceLootListView, ResourceLootView)

namespace {

/// On the button that a list shows for those that have no room: leads to all of them.
class OpenResourceList : public ButtonHandler {
 public:
  // Works only somewhere below a ResourceListView, whose items it then shows.
  void OnClick() override {
    Object().GetInParents<ResourceListView>()->ShowFullResourceContentsDialog();
  }
};
MEMBERS(OpenResourceList)

std::string NameOf(Resources type) {
  const auto definition = GameDefinitions::Resources[type];
  return definition ? StringTable::GetString(definition->Labels[LabelTypes::Name]) : "";
}

/// What an item of such a class is worth; nothing for others.
std::optional<std::string> ValueText(const ResourceDefinition& item,
                                     const ResourceAmount& content) {
  switch (item.behaviour) {
    case ResourceClasses::SpeedUp:
    case ResourceClasses::ProductionSpeedUp:
    case ResourceClasses::VipTime:
    case ResourceClasses::Shield:
      return TimeFormatting::LocaliseDuration(TimeSpan::FromSeconds(content.Amount),
                                              {.largestUnitOnly = true});
    case ResourceClasses::StatBuff:
      // Only the first buff counts. Without one the result is an empty text, which still replaces
      // the placeholder, whereas nullopt would leave the label untouched.
      return item.Buffs.empty() ? "" : ToText(item.Buffs.front().delta, "N0");
    case ResourceClasses::VipXp:
    case ResourceClasses::Pack:
    case ResourceClasses::ProductionSpeedUpPercent:
      return ToText(content.Amount, "N0");
    default:
      return std::nullopt;
  }
}

void Complete(LabelCells& labels, LabelTypes type, const std::string& first,
              const std::string& second) {
  Bindable<std::string>* label = labels.Find(type);
  // The label is changed in place, and {0} is what marks it as a template: a text with {1} alone
  // stays as it is. Once filled in, it has to be populated again before it can take another value.
  if (!label || label->Value().find("{0}") == std::string::npos) return;
  *label = Format(label->Value(), first, second);
}

}  // namespace

void ResourceView::ProcessLabels(LabelCells& labels, Resources type) {
  const auto item = GameDefinitions::Resources[type];
  if (!item) return;
  // A recipe is named after the first thing it makes, and only its name is completed. {1} becomes
  // empty there.
  if (item->behaviour == ResourceClasses::CraftingRecipe) {
    const auto recipe = GameDefinitions::CraftingRecipes[type];
    if (!recipe || recipe->Outputs.empty()) return;
    Complete(labels, LabelTypes::Name, NameOf(recipe->Outputs.front().Type), "");
    return;
  }
  const auto effect = GameDefinitions::ResourceEffects[type];
  if (!effect) return;
  // The contents of a single item, of which the first stands for the whole effect. A speed-up that
  // unboxes to 300 seconds thus gets "5m" for {0} and the name of the unboxed resource for {1}.
  const std::vector<ResourceAmount> contents = effect->Unbox(type, 1);
  if (contents.empty()) return;
  const std::optional<std::string> value = ValueText(*item, contents.front());
  if (!value) return;
  for (LabelTypes label : {LabelTypes::Name, LabelTypes::Description, LabelTypes::FlavourText}) {
    Complete(labels, label, *value, NameOf(contents.front().Type));
  }
}

void ResourceView::OnEnable() {
  ItemView::OnEnable();
  Listen(PlayerState::_onUpdatePlayerResources, &ResourceView::Refresh);
}

/// Not every resource has all texts.
void ResourceView::OnItemChanged() { BindingUtils::ClearValues(Labels); }

void ResourceView::Refresh() {
  ItemView::Refresh();
  const ResourceAmount& line = Item();
  const auto definition = GameDefinitions::Resources[line.Type];
  ValidItemSet = bool(definition);
  // Set before the early return, so that a line without a definition, or one shown before there is
  // a player, does not look too expensive. The fields below keep their former values in that case.
  CanAfford = true;
  if (!definition || !PlayerState::me) return;
  Amount = line.Amount;
  Level = line.Level;
  Duration = TimeSpan::FromSeconds(line.Amount);
  CurrentAmount = PlayerState::me->GetResourceCurrentAmount(line.Type);
  // A cost of 500 with 300 in stock gives false; exactly 500 is enough.
  CanAfford = CurrentAmount >= line.Amount;
  MaxAmount = definition->MaxAmount();
  // Measured from this line's amount and not from the stock: with a maximum of 1000 and a line of
  // 200 it is 800, whatever the player has.
  Headroom = MaxAmount - line.Amount;
  HideLabel = definition->hideLabel;
  HasEvent = !definition->eventId.empty();
  Event = HasEvent ? EventState::Instance->Events[definition->eventId] : nullptr;
  PopulateLabels(definition->Labels);
  PopulateImages(definition->Images);
  BindingUtils::Populate(Flags, definition->Flags);
  // Has to follow PopulateLabels, which brings the raw texts with their placeholders; the other
  // way round they would be shown unfilled.
  ProcessLabels(Labels, line.Type);
}

void ResourceListView::ShowFullResourceContentsDialog() {
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_resource_list, ResourceListDialogParameters{Items()}});
}

void ResourceListDialog::OnShow(const GuiPageParameters& parameters) {
  // With parameters of another kind the list keeps what it had.
  if (const auto* shown = parameters.As<ResourceListDialogParameters>()) {
    ResourceList.SetListValue(shown->Resources);
  }
}

void CurrentResourceView::OnEnable() {
  // The item comes from the field, so this view needs no list to give it one, and it is in place
  // before the base class is enabled.
  SetItem(resourceType);
  ItemView::OnEnable();
  Listen(PlayerState::_onUpdatePlayerResources, &CurrentResourceView::Refresh);
}

void CurrentResourceView::Refresh() {
  ItemView::Refresh();
  // Without a player the amount stays as it was, but name and images are still shown, since they
  // need only the definition.
  if (PlayerState::me) Amount = PlayerState::me->GetResourceCurrentAmount(resourceType);
  if (const auto definition = GameDefinitions::Resources[resourceType]) {
    PopulateLabels(definition->Labels);
    PopulateImages(definition->Images);
  }
}

void ResourceLootView::OnItemChanged() { BindingUtils::ClearValues(Labels); }

void ResourceLootView::Refresh() {
  ItemView::Refresh();
  const ResourceAmount& line = Item();
  const auto definition = GameDefinitions::Resources[line.Type];
  ValidItemSet = bool(definition);
  if (!definition) return;
  Type = line.Type;
  Level = line.Level;
  // Here this is the amount of the line itself, not the storage limit as in ResourceView.
  MaxAmount = line.Amount;
  Class = definition->behaviour;
  Category = definition->category;
  PopulateLabels(definition->Labels);
  PopulateImages(definition->Images);
  ResourceView::ProcessLabels(Labels, line.Type);
}

void ResourceLootView::ShowDetail() {
  if (!ValidItemSet) return;
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_loot_info, LootInfoDialogParameters{Item().Type}});
}
