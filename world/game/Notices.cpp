// The news that the player has had, by category, and which of them he wants.
#include <algorithm>

#include "protocol/Definitions.h"
#include "protocol/Toasts.h"
#include "world/LocalWorld.h"

namespace {

using Client = PacketServer::Client;

// Answers requests for the log of past toasts and for the settings of their categories. The
// constructor loads the records and builds the maps from type to category and from category to
// group. Tell and TellFiltered each make a test for a category and leave the counting and paging
// to TellThose. Settings are kept in memory beside the log and do not filter it.
class Notices {
 public:
  explicit Notices(const LocalWorld& world)
      : records_(world.Read<Server::ToastLogResult>("toasts").records) {
    // Relative times in the data become clock times here.
    for (Server::ToastRecord& record : records_) record.timestamp += LocalWorld::Now();
    const auto definitions = world.Read<Server::UpdateGameDefinitions>("definitions");
    for (const auto& type : definitions.notificationTypes) categories_[type.type] = type.category;
    for (const auto& category : definitions.notificationCategories) {
      groups_[category.category] = category.group;
      // Both ways of receiving are on until Change is called.
      settings_.push_back(
          {.category = category.category, .receiveOnline = true, .receiveOffline = true});
    }
  }

  void Tell(Client& client, const Server::ToastLogRequest& request) const {
    TellThose(client, request, [&](NotificationCategories category) {
      // A default value means no restriction, so a request with neither field set can page through
      // the whole log. groups_ is consulted only when a group is asked for.
      return (request.category == NotificationCategories() || request.category == category) &&
             (request.group == NotificationCategoryGroups() ||
              request.group == groups_.at(category));
    });
  }
  void TellFiltered(Client& client, const Server::ToastLogRequestFiltered& request) const {
    TellThose(client, request, [&](NotificationCategories category) {
      // An empty filter lets nothing through, unlike the unset fields in Tell.
      return std::ranges::count(request.filterCategory, category) > 0;
    });
  }

  void TellSettings(Client& client, const Server::NotificationSettingRequest&) const {
    client.Push(Server::NotificationSettingResult{.setting = settings_});
  }
  void Change(Client&, const Server::SetNotificationSetting& wanted) {
    const auto known =
        std::ranges::find(settings_, wanted.category, &Server::NotificationSetting::category);
    if (known == settings_.end()) throw std::runtime_error("there is no such category");
    known->receiveOnline = wanted.receiveOnline;
    known->receiveOffline = wanted.receiveOffline;
  }

 private:
  template <class Request, class Fits>
  void TellThose(Client& client, const Request& request, const Fits& fits) const {
    Server::ToastLogResult page{.start = request.start, .count = request.count};
    for (const Server::ToastRecord& record : records_) {
      // at() throws for a type that the definitions lack.
      if (!fits(categories_.at(record.toast->type))) continue;
      // Counts what fits even outside the page. With 12 fitting records, start 10 and count 5,
      // places 10 and 11 are sent and totalRecords is 12.
      const int place = page.totalRecords++;
      if (place >= request.start && place - request.start < request.count) {
        page.records.push_back(record);
      }
    }
    client.Push(page);
  }

  std::vector<Server::ToastRecord> records_;  // the last one first
  std::map<NotificationTypes, NotificationCategories> categories_;
  std::map<NotificationCategories, NotificationCategoryGroups> groups_;
  std::vector<Server::NotificationSetting> settings_;
};

const LocalWorld::Answers notices([](LocalWorld& world) {
  Notices& notices = world.Shared<Notices>();
  // Binds the address of the shared object, not the local reference, so the handlers can outlast
  // this function.
  auto answer = [&](auto operation) { return std::bind_front(operation, &notices); };
  world.game.On<Server::ToastLogRequest>(answer(&Notices::Tell));
  world.game.On<Server::ToastLogRequestFiltered>(answer(&Notices::TellFiltered));
  world.game.On<Server::NotificationSettingRequest>(answer(&Notices::TellSettings));
  world.game.On<Server::SetNotificationSetting>(answer(&Notices::Change));
});

}  // namespace
