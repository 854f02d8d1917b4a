#include "net/ServerEvent.h"

#include <unordered_map>

namespace {

/// Filled while the program starts, and the same from then on.
template <class Entry>
std::unordered_map<std::int32_t, Entry>& Entries() {
  static std::unordered_map<std::int32_t, Entry> entries;
  return entries;
}

}  // namespace

void ServerEvents::Add(std::int32_t packetId, Entry entry) {
  Entries<Entry>().emplace(packetId, entry);
}

void ServerEvents::Raise(std::int32_t packetId, const void* message) {
  auto found = Entries<Entry>().find(packetId);
  if (found != Entries<Entry>().end()) found->second.raise(found->second.event, message);
}
