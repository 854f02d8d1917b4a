/*
 * Fills a list of player ids for the chosen filter tab, along with the captive count, the capacity
 * and whether there is room. Opening the page, changing the tab and a player update all lead to
 * Refresh, which rebuilds everything from PlayerState::me. The tab itself goes to the property
 * store and back as its number.
 */
#include "heroes/captives/MagicPrisonDialog.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/GlobalSettings.h"
#include "model/heroes/Captivity.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "saving/PropertyStore.h"
#include "ui/widgets/SubPages.h"

MEMBERS(MagicPrisonDialog, filters, PlayerIds, CaptiveCount, MaxCaptives, PrisonHasSpace)

namespace {

using Filters = MagicPrisonDialog::PlayerFilterTypes;

constexpr char kSavedFilter[] = "MagicPrisonFilterType";

// Captives are returned as they stand; the other two filters start from Subjects. With Subjects a,
// b, c and Captives b, PotentialCaptives gives a and c, and All gives a, b and c.
std::vector<std::string> Listed(const HeroInfo& hero, Filters filter) {
  if (filter == Filters::CurrentCaptives) return hero.Captives;
  std::vector<std::string> subjects = hero.Subjects;
  if (filter == Filters::PotentialCaptives) {
    std::erase_if(subjects, [&](const auto& id) { return std::ranges::count(hero.Captives, id); });
  }
  return subjects;
}

}  // namespace

void MagicPrisonDialog::OnCreate() {
  PropertyStore::AddSaveHandler({this, &MagicPrisonDialog::Save});
  PropertyStore::AddLoadHandler({this, &MagicPrisonDialog::Load});
}

void MagicPrisonDialog::OnEnable() {
  Listen(filters->Current, &MagicPrisonDialog::Refresh);
  ListenWhileOpen(PlayerState::_onUpdateMe, &MagicPrisonDialog::Refresh);
}

void MagicPrisonDialog::Refresh() {
  // Without a player or his hero the list is emptied and the count is 0, so nothing from before
  // stays visible.
  const Ref<HeroInfo> hero = PlayerState::me ? PlayerState::me->HeroInfo : nullptr;
  PlayerIds.SetListValue(hero ? Listed(*hero, Filters(*filters->Current))
                              : std::vector<std::string>());
  CaptiveCount = hero ? int(hero->Captives.size()) : 0;
  MaxCaptives = GameDefinitions::GlobalSettingAsInt(GlobalSettings::PrisonCapacity);
  PrisonHasSpace = Captivity::PrisonHasSpace();
}

void MagicPrisonDialog::Save(PropertyList& properties) const {
  properties.AddProperty(kSavedFilter, *filters->Current);
}

void MagicPrisonDialog::Load(const PropertyList& properties, bool /*isNewFile*/) {
  const int saved = properties.AsInt(kSavedFilter, filters->Current);
  // Refresh casts the tab's number to a filter, so a stored number outside 0 to 2 is ignored and
  // the current tab stays.
  if (saved >= 0 && saved <= int(Filters::All)) filters->Show(saved);
}
