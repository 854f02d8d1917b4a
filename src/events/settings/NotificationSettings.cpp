/*
 * Fetches the player's notification settings and sends his changes. Enabling the component asks
 * the server through content; the answer arrives as an event, is cut down to what may be changed,
 * sorted and put into Settings. A change leaves Settings alone, and a refusal makes content ask
 * again.
 */
#include "events/settings/NotificationSettings.h"

#include "definitions/GameDefinitions.h"
#include "definitions/NotificationDefinitions.h"
#include "engine/language/Collation.h"
#include "engine/language/StableSort.h"
#include "enums/NotificationCategories.h"
#include "enums/NotificationCategoryGroups.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Toasts.h"
#include "ui/widgets/ServerContent.h"

MEMBERS(NotificationSettings, content, Settings)

namespace {

using Setting = Ref<const Server::NotificationSetting>;

bool CanBeChanged(const Server::NotificationSetting& setting) {
  const auto category = GameDefinitions::ToastCategoryDefinitions[setting.category];
  return category && !category->hideSetting;
}

// Compares the names of the enum values, not their numbers or the labels on screen. The group
// decides first, which keeps each group in one unbroken run. Both settings must have passed
// CanBeChanged, since their definitions are used unchecked.
int ByGroupAndName(const Setting& a, const Setting& b) {
  const auto group = [](const Setting& setting) {
    return EnumName(GameDefinitions::ToastCategoryDefinitions[setting->category]->group);
  };
  const int byGroup = Collate(group(a), group(b));
  return byGroup != 0 ? byGroup : Collate(EnumName(a->category), EnumName(b->category));
}

/// The player may have left the page when the line breaks.
void SendUntilHeard(const Server::SetNotificationSetting& setting, const AckHandler& acknowledged) {
  // The retry captures copies of the setting and the handler, because the references may be gone
  // by the time it runs. It calls this function again, so a second break is handled like the
  // first.
  GameServer4X::Send(
      setting, IfCutOff({kNoOwner, [=] { SendUntilHeard(setting, acknowledged); }}, acknowledged));
}

}  // namespace

void NotificationSettings::OnEnable() {
  // Listens before asking, so that the answer cannot come unheard.
  Listen(GameServer4X::_onNotificationSettingResult,
         &NotificationSettings::OnNotificationSettingsResult);
  content->Ask({this, [](const AckHandler& answered) {
                  GameServer4X::Send(Server::NotificationSettingRequest(), answered);
                }});
}

void NotificationSettings::OnNotificationSettingsResult(
    const Server::NotificationSettingResult& result) {
  std::vector<Setting> settings;
  for (const Server::NotificationSetting& one : result.setting) {
    if (CanBeChanged(one)) settings.push_back(New<Server::NotificationSetting>(one));
  }
  StableSort(settings, &ByGroupAndName);
  Settings = std::move(settings);
}

void NotificationSettings::Change(const Server::SetNotificationSetting& setting) {
  SendUntilHeard(setting, {this, [this](int, int status) {
                             if (IsRefused(status)) content->AskAgain();  // it is as it was
                           }});
}
