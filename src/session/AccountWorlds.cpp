/*
 * Keeps one saved address for each account key: reads go to the stored properties, while changes
 * gather in a map that the save handler writes out.
 */
#include "session/AccountWorlds.h"

#include "saving/PropertyStore.h"

/// The save file holds a hash of it, and so nobody's address.
static std::string NameOf(const std::string& key) { return "AM_World_" + key; }

AccountWorlds::AccountWorlds() { PropertyStore::AddSaveHandler({this, &AccountWorlds::Save}); }

std::string AccountWorlds::Of(const std::string& key) const {
  return PropertyStore::Stored().AsString(NameOf(key));
}

void AccountWorlds::Set(const std::string& key, const std::string& address) {
  // An unchanged address causes no save.
  if (Of(key) == address) return;
  changed_[key] = address;
  PropertyStore::Save();
}

void AccountWorlds::Save(PropertyList& properties) const {
  for (const auto& [key, address] : changed_) properties.AddProperty(NameOf(key), address);
}
