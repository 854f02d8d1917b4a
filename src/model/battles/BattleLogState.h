#pragma once

#include "model/ServerStateBase.h"
#include "model/battles/BattleLog.h"

enum class Languages : std::int32_t;
namespace Server {
struct RequestBattleLogSnapshotResult;
}

/// Gets the logs of battles: from the server, or from the copies that the device keeps for a week
/// after they were last read. A full log has all that happened, for the replay and the written log;
/// without that it is enough for a report.
class BattleLogState : public ServerStateBase<BattleLogState> {
 public:
  using Answered = Callback<void(const Ref<BattleLog>&)>;

  /// For each log that has come.
  static Global<Event<const Ref<BattleLog>&>> _onUpdateBattleLogState;

  /// The server was asked for one.
  bool IsAwaiting() const { return !requests_.empty(); }

  /// One of the last ten, full or not; none for others.
  Ref<BattleLog> GetBattleLog(std::string_view id) const;
  /// Also where there is one already. `answered` hears the log, or none where there is no such
  /// thing; at once, if the device has it. After a break of the line the server is asked again.
  void RequestBattleLog(const std::string& id, bool fullLog, const Answered& answered = {});

 protected:
  void OnEnable() override;
  void ResetState() override;

 private:
  void OnBattleLog(const Server::BattleLog& record);
  void ShowSnapshot(const Server::RequestBattleLogSnapshotResult& result);
  void StoreBattleLog(Server::BattleLog record);
  /// False where the device has none that can be used.
  bool StoreCopy(const std::string& id, bool fullLog);

  struct Request {
    std::string id;
    Languages language;  // the player may choose another before the log comes
  };

  std::vector<Ref<BattleLog>> logs_;  // the one that was here first comes first
  std::vector<Request> requests_;     // under way, in their order
};
