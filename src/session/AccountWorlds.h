#pragma once

#include <map>
#include <string>

#include "engine/values/Callback.h"

class PropertyList;

/// Which world each account has joined last from this device, by what the account is had with: an
/// e-mail address, a user of Facebook or, for a guest, the device. The save file keeps it.
class AccountWorlds : public Trackable {
 public:
  AccountWorlds();

  /// The world's address; empty where there is none.
  std::string Of(const std::string& key) const;
  void Set(const std::string& key, const std::string& address);

 private:
  void Save(PropertyList& properties) const;

  std::map<std::string, std::string> changed_;  // in this run
};
