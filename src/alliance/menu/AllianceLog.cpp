/*
 * Fetches the alliance's activity log from the server and turns the records into entries for
 * display. Each time it is enabled it empties the list, starts to listen, and then asks through
 * ServerContent. Results arrive by an event that isn't tied to this request, so OnLogReceived
 * keeps only the records that BelongsHere accepts.
 */
#include "definitions/GameDefinitions.h"
#include "definitions/NotificationDefinitions.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Members.h"
#include "enums/NotificationCategories.h"
#include "enums/NotificationCategoryGroups.h"
#include "enums/ReportTypes.h"
#include "model/reports/ReportState.h"
#include "net/GameServer4X.h"
#include "protocol/Toasts.h"
#include "ui/widgets/ServerContent.h"
#include "views/activity/ActivityLogEntry.h"

namespace {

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

}  // namespace

MEMBERS(AllianceLog, content, category, Entries)

namespace {

// The number to ask for when the inbox has no count or a count of 0.
constexpr int kMostEntries = 22;

/// As many as the inbox knows of, if it knows of any.
int EntriesToAskFor() {
  const ReportState& reports = *ReportState::Instance;
  // The count is read only after checking that there is one.
  const int known = reports.HasReportCount(ReportTypes::ActivityLog)
                        ? reports.TotalReportCount[ReportTypes::ActivityLog]
                        : 0;
  return known > 0 ? known : kMostEntries;
}

}  // namespace

void AllianceLog::OnEnable() {
  // Entries from an earlier time are removed before the new answer arrives.
  Entries = std::vector<Ref<ActivityLogEntry>>();
  // Listening starts before the request, so that its result can't be missed.
  Listen(GameServer4X::_onToastLogResult, &AllianceLog::OnLogReceived);
  content->Ask({this, [this](const AckHandler& answered) {
                  Server::ToastLogRequest request{.count = EntriesToAskFor(), .category = category};
                  // The default value stands for no single category, so the request names the
                  // whole group instead.
                  if (category == NotificationCategories()) {
                    request.group = NotificationCategoryGroups::Alliance;
                  }
                  GameServer4X::Send(request, answered);
                }});
}

void AllianceLog::OnLogReceived(const Server::ToastLogResult& result) {
  // An empty result leaves the entries as they are.
  if (result.records.empty()) return;
  std::vector<Ref<ActivityLogEntry>> entries;
  for (const Server::ToastRecord& record : result.records) {
    if (BelongsHere(record)) entries.push_back(ActivityLogEntry::Of(record));
  }
  Entries = std::move(entries);
}

bool AllianceLog::BelongsHere(const Server::ToastRecord& record) const {
  const auto kind = record.toast ? GameDefinitions::ToastDefinitions[record.toast->type] : nullptr;
  // A record without a toast, or of a type that has no definition, can't be assigned to a category
  // and is dropped.
  if (!kind) return false;
  // With a category set, only an exact match counts. Otherwise the record's category is looked up,
  // and its group has to be Alliance.
  if (category != NotificationCategories()) return kind->category == category;
  const auto itsCategory = GameDefinitions::ToastCategoryDefinitions[kind->category];
  return itsCategory && itsCategory->group == NotificationCategoryGroups::Alliance;
}
