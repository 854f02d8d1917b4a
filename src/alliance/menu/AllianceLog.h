#pragma once

#include "engine/objects/Bindable.h"
#include "views/activity/ActivityLogEntry.h"

class ServerContent;
enum class NotificationCategories : std::int32_t;
namespace Server {
struct ToastLogResult;
}

/// What has happened in the player's alliance: all of it, or what belongs to one category. It asks
/// whenever it is enabled.
class AllianceLog : public Component {
 public:
  Handle<ServerContent> content;
  NotificationCategories category{};  ///< 0: of the whole group "Alliance"

  Bindable<std::vector<Ref<ActivityLogEntry>>> Entries;

 protected:
  void OnEnable() override;

 private:
  void OnLogReceived(const Server::ToastLogResult& result);
  /// Others may have asked for other news.
  bool BelongsHere(const Server::ToastRecord& record) const;
};
