/*
 * Maps packet ids to handlers: Dispatch reads the body with the registered type's function and
 * hands the message on.
 */
#include "protocol/DispatchTable.h"

#include <string>

DispatchTable::DispatchTable(PacketTypes types) {
  for (const auto type : types) names_.emplace(type().id, type().name);
}

void DispatchTable::OnOpen(const PacketType& type, Handler handler) {
  // A second handler for the same id replaces the first. Only the address of the type is kept, so
  // the type must outlive the table.
  handlers_[type.id] = {&type, std::move(handler)};
}

void DispatchTable::Dispatch(std::int32_t packetId, std::string_view body,
                             const DispatchComplete& complete) const {
  const auto found = handlers_.find(packetId);
  if (found != handlers_.end()) {
    return found->second.handler(found->second.type->read(body), complete);
  }
  // The first text means a known message without a handler, the second an id outside this server's
  // list.
  throw UnexpectedMessage(names_.contains(packetId) ? "Should never get in here"
                                                    : "Unknown type " + std::to_string(packetId));
}

std::string_view DispatchTable::NameOf(std::int32_t packetId) const {
  const auto name = names_.find(packetId);
  return name == names_.end() ? std::string_view() : name->second;
}
