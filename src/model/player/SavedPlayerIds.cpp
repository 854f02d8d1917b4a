/*
 * Holds a list of player ids and keeps it in the property store under key_, as one text joined by
 * commas. Add saves at once when the id is new, and Load replaces the list. An id must not contain
 * a comma, as Load would split it in two.
 */
#include "model/player/SavedPlayerIds.h"

#include <algorithm>
#include <sstream>

#include "saving/PropertyStore.h"

SavedPlayerIds::SavedPlayerIds(std::string key) : key_(std::move(key)) {
  PropertyStore::AddSaveHandler({this, &SavedPlayerIds::Save});
  PropertyStore::AddLoadHandler({this, &SavedPlayerIds::Load});
}

bool SavedPlayerIds::Contains(const std::string& playerId) const {
  return std::ranges::count(ids_, playerId) > 0;
}

bool SavedPlayerIds::Add(const std::string& playerId) {
  if (Contains(playerId)) return false;
  ids_.push_back(playerId);
  PropertyStore::Save();
  return true;
}

void SavedPlayerIds::Save(PropertyList& properties) {
  std::string joined;
  for (const std::string& id : ids_) joined += (joined.empty() ? "" : ",") + id;
  properties.AddProperty(key_, joined);
}

void SavedPlayerIds::Load(const PropertyList& properties, bool /*isNewFile*/) {
  ids_.clear();
  std::istringstream joined(properties.AsString(key_));
  for (std::string id; std::getline(joined, id, ',');) ids_.push_back(id);
}
