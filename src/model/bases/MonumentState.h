#pragma once

#include "model/ServerStateBase.h"
#include "model/bases/Monument.h"

class DonationRecord;
namespace Server {
struct MonumentDonationRecordsResult;
}

/// The monument of the player's alliance, and who gave what for it.
class MonumentState : public ServerStateBase<MonumentState> {
 public:
  /// None where the alliance has none.
  Ref<const ::Monument> Monument;
  std::vector<Ref<DonationRecord>> DonationRecords;
  /// The records belong to the present state of the monument.
  bool RecordsUpToDate = false;

  static Global<Event<>> _onMonumentUpdate, _onDonationRecordsUpdate;

  /// On the tiles that the monument is about to move to.
  bool IsLocationWithinMonumentTeleportLocation(Vector2 location) const;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void ResetState() override;

 private:
  void OnMonumentUpdateReceived(const Server::AllianceMonumentUpdate& update);
  void OnDonationsUpdateReceived(const Server::MonumentDonationRecordsResult& result);
};
