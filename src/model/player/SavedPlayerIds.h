#pragma once

#include <string>
#include <vector>

#include "engine/values/Callback.h"

class PropertyList;

/// The players to whom something has happened once on this device. The save file keeps them.
///
///   SavedPlayerIds welcomed_{"SEEN_WELCOME"};
///   if (welcomed_.Add(PlayerState::me->PlayerId)) Welcome();
class SavedPlayerIds : public Trackable {
 public:
  explicit SavedPlayerIds(std::string key);

  bool Contains(const std::string& playerId) const;
  /// False for who is there already.
  bool Add(const std::string& playerId);

 private:
  void Save(PropertyList& properties);
  void Load(const PropertyList& properties, bool isNewFile);

  std::string key_;
  std::vector<std::string> ids_;
};
