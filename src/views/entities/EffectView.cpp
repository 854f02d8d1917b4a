/*
 * Turns an effect definition into the texts, pictures and numbers of one list line. SubjectOf
 * first finds what the effect acts on, and Refresh lays the effect's own labels and images over
 * those of that subject. The value is formatted by a type taken from the setting, the effect or a
 * default, in that order, and then goes into the sentence if it is a duration. EffectListView
 * decides which effects get a line at all.
 */
#include "views/entities/EffectView.h"

#include <algorithm>

#include "definitions/AllianceDefinitions.h"
#include "definitions/EntityDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "definitions/SettingDefinition.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/Format.h"
#include "enums/EffectTypes.h"
#include "enums/ImageTypes.h"
#include "enums/LabelTypes.h"
#include "enums/ValueTypes.h"
#include "model/player/VipState.h"
#include "texts/StringTable.h"
#include "ui/formatting/TextFormatting.h"

MEMBERS(EffectView, subtractVipBonus, EffectType, Delta, FormattedValue, Sentence, IsDuration,
        Reduced, HideLabel, Marked, SubjectLabels, SubjectImages)
MEMBERS(EffectListView, effectTypesToIgnore)

namespace {

using GD = GameDefinitions;

// Holds copies of the maps, so that a level's texts or a race's picture can be laid over them
// without changing the shared definitions.
struct Subject {
  LabelMap Labels;
  ImageMap Images;
  bool hideLabel = false;
};

template <class Definition>
Subject With(const Definition& definition) {
  return {definition.Labels, definition.Images};
}

/// A race has a picture of its own kind.
Subject WithRace(Subject subject, std::initializer_list<ImageTypes> missing) {
  const std::int32_t* race = subject.Images.Find(ImageTypes::Race);
  for (ImageTypes type : missing) {
    // Pictures that are there already stay; only the missing kinds get the Race one.
    if (race && !subject.Images.ContainsKey(type)) subject.Images.Set(type, *race);
  }
  return subject;
}

// The first lookup that finds something wins, so the order matters for an effect with several of
// these fields set. A lookup without a result falls through to the next, and an effect that
// matches none gets an empty subject.
Subject SubjectOf(const EffectDefinition& effect) {
  if (effect.type == EffectTypes::AllianceRoleUnlock) {
    if (const auto role = GD::AllianceMemberLevels[effect.memberLevel]) return With(*role);
  }
  if (const auto resource = GD::Resources[effect.resourceType]) {
    return {resource->Labels, resource->Images, resource->hideLabel};
  }
  if (const auto entity = GD::Entities[effect.entityType]) {
    Subject subject = With(*entity);
    if (const Ref<EntityUpgradeDefinition> level = entity->Upgrades[effect.level]) {
      // The level overrides the entity kind by kind: if it has only an Icon, that replaces the
      // entity's Icon, while the entity's Name stays.
      for (const auto& [type, text] : level->Labels) subject.Labels.Set(type, text);
      for (const auto& [type, picture] : level->Images) subject.Images.Set(type, picture);
    }
    return subject;
  }
  if (const auto monster = GD::Monsters[effect.monsterType]) {
    return WithRace(With(*monster), {ImageTypes::Icon});
  }
  if (const auto race = GD::MonsterTypes[effect.monsterRace]) {
    return WithRace(With(*race), {ImageTypes::Icon, ImageTypes::Main});
  }
  if (const auto setting = GD::AllGlobalSettingDefinitions[effect.settingType]) {
    return With(*setting);
  }
  return {};
}

/// The effect's own icon, or else the one that tells most of its subject.
std::int32_t IconOf(const EffectDefinition& effect, const Subject& subject) {
  for (const std::int32_t* icon :
       {effect.Images.Find(ImageTypes::Icon), subject.Images.Find(ImageTypes::Icon),
        subject.Images.Find(ImageTypes::Main)}) {
    if (icon) return *icon;
  }
  // The icon is thus never missing, even for an empty subject.
  return CRCUtils::DefaultSprite;
}

/// None for what changes no setting.
ValueTypes SettingTypeOf(const EffectDefinition& effect) {
  // The result may be empty, as many effects concern no setting; a value-initialised ValueTypes
  // then stands for none.
  const auto setting = GD::AllGlobalSettingDefinitions[effect.settingType];
  return setting ? setting->valueType : ValueTypes();
}

ValueTypes ValueTypeOf(const EffectDefinition& effect) {
  const ValueTypes setting = SettingTypeOf(effect);
  // The setting overrules the effect's own type, and Number is used when neither has one.
  if (setting != ValueTypes()) return setting;
  return effect.valueType != ValueTypes() ? effect.valueType : ValueTypes::Number;
}

/// "{0} grows by {1}", where the effect or its subject has such a text.
std::string SentenceOf(const EffectDefinition& effect, const Subject& subject,
                       const std::string& value) {
  // Only the sentence may be the effect's own. The name put into it is the subject's in either
  // case, even if the effect has a Name itself.
  const bool hasOwn = effect.Labels.ContainsKey(LabelTypes::SubDescription);
  const LabelMap& labels = hasOwn ? effect.Labels : subject.Labels;
  if (!labels.ContainsKey(LabelTypes::SubDescription)) return "";
  const auto text = [](Strings id) { return StringTable::GetString(id); };
  return Format(text(labels[LabelTypes::SubDescription]), text(subject.Labels[LabelTypes::Name]),
                value);
}

}  // namespace

void EffectView::Refresh() {
  // The base class goes first, and everything below is then filled from Item().
  ItemView::Refresh();
  const EffectDefinition& effect = Item();
  const Subject named = SubjectOf(effect);
  // What only has words of its own borrows nothing but the name in its sentence.
  const Subject subject = effect.type == EffectTypes::NoEffectType ? Subject() : named;
  LabelMap labels = effect.Labels;
  // Each kind is borrowed separately: an effect with its own Name but no Description keeps the
  // first and takes the subject's second.
  for (LabelTypes type : {LabelTypes::Name, LabelTypes::Description, LabelTypes::SubDescription}) {
    const Strings* text = subject.Labels.Find(type);
    if (text && !labels.ContainsKey(type)) labels.Set(type, *text);
  }
  ImageMap images = effect.Images;
  images.Set(ImageTypes::Icon, IconOf(effect, subject));

  // Clears all four sets before filling them, so that a kind which this effect lacks doesn't go on
  // showing what an earlier one left.
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(SubjectLabels);
  BindingUtils::ClearValues(Images);
  BindingUtils::ClearValues(SubjectImages);
  PopulateLabels(labels);
  PopulateImages(images);
  BindingUtils::PopulateStrings(SubjectLabels, subject.Labels);
  BindingUtils::PopulateImages(SubjectImages, subject.Images);

  using enum ValueTypes;
  // Asks the setting alone, unlike ValueTypeOf: an effect with a duration type of its own but no
  // setting isn't marked as a duration.
  const ValueTypes type = SettingTypeOf(effect);
  EffectType = effect.type;
  Delta = effect.delta;
  IsDuration = type == Duration || type == DurationDynamic || type == DurationTotal;
  Reduced = effect.ReducedStrength;
  Marked = effect.marked;
  HideLabel = subject.hideLabel;
  FormattedValue = FormatEffectValue();
  // Needs FormattedValue to be set already. Durations are quoted as formatted, everything else by
  // the bare delta: where a setting of 20 grows by 5 to a total of 25, the sentence says 5.
  Sentence = SentenceOf(effect, named, IsDuration ? *FormattedValue : ToText(*Delta, "N0"));
}

std::string EffectView::FormatEffectValue() const {
  const EffectDefinition& effect = Item();
  const ValueTypes type = ValueTypeOf(effect);
  if (type == ValueTypes::NoValue) return "";
  const ValueTypes setting = SettingTypeOf(effect);
  // Totals add the setting's present value: a delta of 5 on a setting of 20 gives 25, and with
  // subtractVipBonus and a VIP bonus of 3 it gives 22. Other types keep the delta alone. Only the
  // setting's type can make a total, not the effect's own.
  const bool isTotal = setting == ValueTypes::DurationTotal || setting == ValueTypes::NumberTotal;
  int value = effect.delta;
  if (isTotal) value += GD::GlobalSettingAsInt(effect.settingType);
  if (isTotal && subtractVipBonus) value -= VipState::GetCurrentVIPBonus(effect.settingType);
  return TextFormatting::FormatValue(float(value), type, !isTotal);
}

int EffectView::CompareTo(const EffectView* other) const {
  // Leaves the order to the definitions; the other view is dereferenced, so it must not be null.
  return EffectDefinition::Compare(Item(), other->Item());
}

bool EffectListView::IncludeItem(const EffectDefinition& effect) {
  // A delta of 0 is still listed; only negative ones drop out.
  return effect.delta >= 0 && !effect.hiddenOnClient &&
         std::ranges::count(effectTypesToIgnore, effect.type) == 0;
}
