/*
 * Keeps the latest monument of the player's alliance and the donation records for it, both
 * replaced as a whole by what the server sends. Each change ends in an event without data, so
 * listeners read the fields anew. A new monument marks the records as outdated, and only the next
 * batch of records makes them current again.
 */
#include "model/bases/MonumentState.h"

#include "engine/objects/Members.h"
#include "enums/MonumentStates.h"
#include "enums/PrerequisiteTypes.h"
#include "model/alliance/AllianceState.h"
#include "model/alliance/DonationRecord.h"
#include "model/player/PrerequisiteProgress.h"
#include "net/GameServer4X.h"
#include "protocol/Monument.h"

MEMBERS(MonumentState)

Global<Event<>> MonumentState::_onMonumentUpdate;
Global<Event<>> MonumentState::_onDonationRecordsUpdate;

void MonumentState::OnCreate() {
  ServerStateBase::OnCreate();
  // The level is read whenever the count is asked for, so it follows later pushes; without a
  // monument it is 0.
  PrerequisiteProgress::Counts.Set(PrerequisiteTypes::MonumentLevel,
                                   {this, [this] { return Monument ? Monument->Level : 0; }});
}

void MonumentState::OnEnable() {
  Listen(AllianceState::OnFormerAllianceOver, &MonumentState::ResetState);
  Listen(GameServer4X::_onAllianceMonumentUpdateReceived, &MonumentState::OnMonumentUpdateReceived);
  Listen(GameServer4X::_onMonumentDonationRecordsReceived,
         &MonumentState::OnDonationsUpdateReceived);
}

void MonumentState::ResetState() {
  Monument = {};
  DonationRecords.clear();
  RecordsUpToDate = false;
  _onMonumentUpdate();
}

void MonumentState::OnMonumentUpdateReceived(const Server::AllianceMonumentUpdate& update) {
  if (update.monumentState == MonumentStates::Deleted) {
    Monument = nullptr;
  } else {
    Monument = New<::Monument>(update);
    RecordsUpToDate = false;
  }
  _onMonumentUpdate();
}

void MonumentState::OnDonationsUpdateReceived(const Server::MonumentDonationRecordsResult& result) {
  DonationRecords.clear();
  for (const Server::DonationRecord& record : result.records) {
    DonationRecords.push_back(New<DonationRecord>(record));
  }
  RecordsUpToDate = true;
  _onDonationRecordsUpdate();
}

bool MonumentState::IsLocationWithinMonumentTeleportLocation(Vector2 location) const {
  if (!Monument || !Monument->IsTeleporting) return false;
  // Compares whole cells, so the target and its eight neighbours count: for a target of (10, 20),
  // x from 9 to 11 and y from 19 to 21.
  const IntVector2 cell = IntVector2::FromVector2(location), target = Monument->TeleportingToLoc;
  return std::abs(cell.x - target.x) <= 1 && std::abs(cell.y - target.y) <= 1;
}
