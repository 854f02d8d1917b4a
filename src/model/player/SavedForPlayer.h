#pragma once

#include <string>

#include "engine/values/Callback.h"

class PropertyList;

/// Keeps in the save file what belongs to one player of this device alone: what he has looked at,
/// for example. Both handlers add his id to the names of their values.
///
///   SavedForPlayer saved_{{this, &QuestState::Save}, {this, &QuestState::Load}};
class SavedForPlayer : public Trackable {
 public:
  using SaveHandler = Callback<void(PropertyList&, const std::string& playerId)>;
  /// Hears of whoever begins to play, and replaces the values of the one before.
  using LoadHandler = Callback<void(const PropertyList&, const std::string& playerId)>;

  SavedForPlayer(SaveHandler save, LoadHandler load);

 private:
  void OnUpdateMe();

  SaveHandler save_;
  LoadHandler load_;
  std::string playerId_;  // who played last
};
