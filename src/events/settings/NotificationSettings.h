#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

class ServerContent;
namespace Server {
struct NotificationSetting;
struct NotificationSettingResult;
struct SetNotificationSetting;
}  // namespace Server

/// Which news the player wants, by category. It asks the server whenever it is enabled.
class NotificationSettings : public Component {
 public:
  Handle<ServerContent> content;

  /// Those that he can change, group by group.
  Bindable<std::vector<Ref<const Server::NotificationSetting>>> Settings;

  void Change(const Server::SetNotificationSetting& setting);

 protected:
  void OnEnable() override;

 private:
  void OnNotificationSettingsResult(const Server::NotificationSettingResult& result);
};
