/*
 * Keeps the segment that the game server sends, and carries it over to the next start through the
 * property store.
 */
#include "session/CustomerServicesDataState.h"

#include "engine/objects/Members.h"
#include "net/GameServer4X.h"
#include "protocol/Account.h"
#include "saving/PropertyStore.h"

MEMBERS(CustomerServicesDataState)

static constexpr const char* kSegment = "csdata_segment";

void CustomerServicesDataState::OnCreate() {
  MonoSingleton::OnCreate();
  // A duplicate stops here, or it would handle and save everything a second time.
  if (Instance != this) return;
  GameServer4X::_onCustomerServicesData +=
      {this, &CustomerServicesDataState::OnCustomerServicesData};
  PropertyStore::AddSaveHandler({this, &CustomerServicesDataState::Save});
  PropertyStore::AddLoadHandler({this, &CustomerServicesDataState::Load});
}

void CustomerServicesDataState::OnCustomerServicesData(const Server::CustomerServicesData& data) {
  // The exchange stores the new value and returns the old: 3 after 3 saves nothing, 4 after 3
  // does.
  if (std::exchange(Segment, data.segment) != data.segment) PropertyStore::Save();
}

void CustomerServicesDataState::Save(PropertyList& properties) {
  properties.AddProperty(kSegment, Segment);
}

void CustomerServicesDataState::Load(const PropertyList& properties, bool) {
  Segment = properties.AsInt(kSegment, 0);
}
