/*
 * Resolves the id and the kind, player or alliance, of a holder or a vassal into a name and a
 * profile page. Both classes share two helpers that look the record up anew on each call, so a
 * name follows the record. Subjugator also hangs on to its record and passes on its updates;
 * Vassal does not.
 */
#include "model/alliance/Subjugator.h"

#include "engine/language/Collation.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"

namespace {

std::string NameOf(const std::string& id, bool isPlayer) {
  if (isPlayer) {
    const Ref<Player> player = PlayerState::GetPlayer(id, false);
    return player ? player->Name() : "";
  }
  const Ref<AllianceData> alliance = AllianceState::GetAlliance(id, false);
  return alliance ? alliance->AllianceName : "";
}

void ShowProfileOf(const std::string& id, bool isPlayer, bool showImmediately) {
  if (isPlayer) {
    PlayerState::Instance->ShowPlayerProfile(id, showImmediately);
  } else {
    AllianceState::Instance->ShowAllianceProfilePage(id);
  }
}

}  // namespace

void Subjugator::SetSubjugator(const Server::Subjugator& record) {
  // Must come before record_ is replaced, or the former holder's record would go on triggering
  // updates here. In the constructor record_ is still empty and this does nothing.
  if (record_) record_->NetworkBusy.Changed -= {this, &Subjugator::NetworkUpdateReceived};
  Id = record.subjugatorId.value_or("");
  IsPlayer = record.isPlayer;
  record_ = {};
  if (IsPlayer) {
    record_ = PlayerState::GetPlayer(Id, true).get();
  } else {
    record_ = AllianceState::GetAlliance(Id, true).get();
  }
  if (record_) record_->NetworkBusy.Changed += {this, &Subjugator::NetworkUpdateReceived};
}

std::string Subjugator::Name() const { return NameOf(Id, IsPlayer); }
void Subjugator::ShowProfile(bool showImmediately) const {
  ShowProfileOf(Id, IsPlayer, showImmediately);
}
bool Subjugator::Equals(const Player& player) const { return Id == player.PlayerId; }
bool Subjugator::Equals(const AllianceData& alliance) const { return Id == alliance.AllianceId; }

Vassal::Vassal(const Server::Vassal& record)
    : Id(record.vassalId.value_or("")), IsPlayer(record.isPlayer) {}

std::string Vassal::Name() const { return NameOf(Id, IsPlayer); }
void Vassal::ShowProfile(bool showImmediately) const {
  ShowProfileOf(Id, IsPlayer, showImmediately);
}
bool Vassal::Equals(const Player& player) const { return Id == player.PlayerId; }
bool Vassal::Equals(const AllianceData& alliance) const { return Id == alliance.AllianceId; }

int Vassal::CompareTo(const Vassal* other) const {
  // A player compared with an alliance gives 1 and so comes after it, whatever the names are.
  if (IsPlayer != other->IsPlayer) return IsPlayer ? 1 : -1;
  return Collate(Name(), other->Name());
}
