/*
 * Fetches battle logs, keeps the latest in memory and copies of them on the device. A request is
 * answered from a copy if there is one that can be used; otherwise the server pushes the log,
 * which is written to the device, stored and announced, before the answer to the request itself
 * arrives. That answer then only looks up in logs_ what the push has left there. Snapshots take
 * the same path and open the report as well.
 */
#include "model/battles/BattleLogState.h"

#include <cstring>

#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "enums/GuiPageIdentifier.h"
#include "model/battles/BattleLogDisplayDialogParameters.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Body.h"
#include "protocol/ProtocolError.h"
#include "protocol/Snapshots.h"
#include "texts/Language.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(BattleLogState)

Global<Event<const Ref<BattleLog>&>> BattleLogState::_onUpdateBattleLogState;

namespace {

namespace fs = std::filesystem;

constexpr std::size_t kMaxLogsToStore = 10;
constexpr std::chrono::hours kCacheLife(7 * 24);

Global<bool> isSwept;  // in this run of the program

/// Copies that nobody has read for long. What can't be deleted stays.
void DeleteOldCopies(const fs::path& folder) {
  // The folder is swept once in a run, at the first use of a copy.
  if (isSwept) return;
  isSwept = true;
  const fs::file_time_type oldest = fs::file_time_type::clock::now() - kCacheLife;
  std::error_code error;
  for (fs::directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
    // An error of its own, so that a file whose time can't be read is passed over and doesn't end
    // the sweep. The time returned with an error is the smallest there is and would look old,
    // hence the test of gone.
    std::error_code gone;
    if (at->last_write_time(gone) < oldest && !gone) fs::remove(at->path(), error);
    // The increment would clear the error, and the message below would be lost.
    if (error) break;
  }
  if (error && error != std::errc::no_such_file_or_directory) {
    VNOutput::LogError("Failed in delete old battle log files: " + error.message());
  }
}

/// Nothing for an id that would lead elsewhere: it may come from other players.
std::optional<fs::path> CopyOf(const std::string& id, bool fullLog, Languages language) {
  // The length is given because the literal contains a zero character, at which the view would end
  // otherwise.
  if (id.find_first_of(std::string_view("/\\\0", 3)) != std::string::npos) return {};
  const fs::path folder = Folders::temporaryCache / "battleLogs";
  DeleteOldCopies(folder);
  // Full and partial logs have separate files, and so has each language: a full log with the id 42
  // is in battleLogFull_42_ followed by the name of the language.
  return folder /
         ((fullLog ? "battleLogFull_" : "battleLogPartial_") + id + "_" + EnumName(language));
}

/// Nothing where the copy is missing, damaged or of a former version, which had no hash.
std::optional<Server::BattleLog> ReadCopy(const std::string& id, bool fullLog) {
  const std::optional<fs::path> file =
      CopyOf(id, fullLog, Language::GetLanguage(LanguagePurpose::UI));
  const std::optional<std::string> bytes = file ? Files::Read(*file) : std::nullopt;
  if (!bytes) return {};
  try {
    auto record = ReadBody<Server::BattleLog>(*bytes);
    if (record.id != id || record.logHash.empty()) return {};
    std::error_code ignored;
    // The sweep goes by the time of writing, so reading a copy has to renew it. If that fails, the
    // copy merely ages sooner.
    fs::last_write_time(*file, fs::file_time_type::clock::now(), ignored);  // it is in use
    return record;
  } catch (const ProtocolError&) {
    // A damaged copy counts as none, and the server is asked instead.
    return {};
  }
}

// Whether the copy is a full one depends on what has come, not on what was asked for.
void WriteCopy(const Server::BattleLog& record, Languages language) {
  const std::optional<fs::path> file = CopyOf(record.id.value_or(""), bool(record.log), language);
  if (!file) return;
  ByteBuffer body;
  WriteBody(record, body);
  if (!Files::Write(*file, body)) {
    VNOutput::LogError("Failed in cache battle log file: " + std::string(std::strerror(errno)));
  }
}

}  // namespace

void BattleLogState::OnEnable() {
  Listen(GameServer4X::_onBattleLog, &BattleLogState::OnBattleLog);
  Listen(GameServer4X::_onRequestBattleLogSnapshotResult, &BattleLogState::ShowSnapshot);
  Listen(Language::OnLanguageChanged, &BattleLogState::ResetState);
}

// The logs hold texts in the language in which they were made. Requests stay, since their answers
// are still to come.
void BattleLogState::ResetState() { logs_.clear(); }

Ref<BattleLog> BattleLogState::GetBattleLog(std::string_view id) const {
  const auto found = std::ranges::find(logs_, id, [](const auto& log) { return log->Id; });
  return found == logs_.end() ? nullptr : *found;
}

void BattleLogState::RequestBattleLog(const std::string& id, bool fullLog,
                                      const Answered& answered) {
  // StoreCopy has already announced the log, so its listeners hear of it before the caller does.
  if (StoreCopy(id, fullLog)) return answered(GetBattleLog(id));
  const Languages language = Language::GetLanguage(LanguagePurpose::UI);
  // Must be noted before sending, since OnBattleLog looks here for the language.
  requests_.push_back({id, language});
  SetStatus(StateStatus::Requesting);
  GameServer4X::Send(
      Server::RequestBattleLog{.battleLogId = id, .language = language, .fullLog = fullLog},
      {this, [this, id, fullLog, answered](int messageId, int status) {
         requests_.erase(std::ranges::find(requests_, id, &Request::id));
         SetStatus(StateStatus::Idle);
         // The request was taken off the list above, so asking again doesn't list it twice.
         if (IsCutOff(messageId, status)) return RequestBattleLog(id, fullLog, answered);
         // If the server sent nothing, this is null or an earlier log with the same id.
         answered(GetBattleLog(id));  // it has come before, if it does at all
       }});
}

void BattleLogState::OnBattleLog(const Server::BattleLog& record) {
  const auto request = std::ranges::find(requests_, record.id.value_or(""), &Request::id);
  // The texts are in the language of the request, even if the player has changed it since. A log
  // that nobody asked for is filed under the present one.
  WriteCopy(record, request != requests_.end() ? request->language
                                               : Language::GetLanguage(LanguagePurpose::UI));
  StoreBattleLog(record);
}

void BattleLogState::ShowSnapshot(const Server::RequestBattleLogSnapshotResult& result) {
  if (!result.battleLog) return;
  // The log must be stored before the page opens, because the page is given only its id.
  OnBattleLog(*result.battleLog);
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_battle_report,
                          BattleLogDisplayDialogParameters(result.battleLog->id.value_or(""))});
}

bool BattleLogState::StoreCopy(const std::string& id, bool fullLog) {
  std::optional<Server::BattleLog> copy = ReadCopy(id, fullLog);
  if (!copy) return false;
  // Even a readable copy can fail here, while the log is built or in a listener. RequestBattleLog
  // then turns to the server.
  try {
    StoreBattleLog(std::move(*copy));
    return true;
  } catch (const std::exception&) {
    return false;  // whoever asked gets an answer all the same; the server's push tells the error
  }
}

void BattleLogState::StoreBattleLog(Server::BattleLog record) {
  const auto log = New<BattleLog>(std::move(record));
  const auto same = std::ranges::find(logs_, log->Id, [](const auto& one) { return one->Id; });
  // A log that comes again keeps its place and so its age: if the first of ten is renewed, it is
  // still the first to go when an eleventh comes.
  if (same != logs_.end()) {
    *same = log;
  } else {
    logs_.push_back(log);
    if (logs_.size() > kMaxLogsToStore) logs_.erase(logs_.begin());
  }
  log->NetworkUpdateReceived();
  _onUpdateBattleLogState(log);
}
