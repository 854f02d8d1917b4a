/*
 * Ties a pair of save and load handlers to the id of the current player. Until OnUpdateMe has
 * learned an id, both are skipped when the store saves or loads.
 */
#include "model/player/SavedForPlayer.h"

#include "model/player/PlayerState.h"
#include "saving/PropertyStore.h"

SavedForPlayer::SavedForPlayer(SaveHandler save, LoadHandler load)
    : save_(std::move(save)), load_(std::move(load)) {
  PropertyStore::AddSaveHandler({this, [this](PropertyList& properties) {
                                   if (!playerId_.empty()) save_(properties, playerId_);
                                 }});
  PropertyStore::AddLoadHandler({this, [this](const PropertyList& properties, bool) {
                                   if (!playerId_.empty()) load_(properties, playerId_);
                                 }});
  PlayerState::_onUpdateMe += {this, &SavedForPlayer::OnUpdateMe};
}

void SavedForPlayer::OnUpdateMe() {
  if (PlayerState::me->PlayerId == playerId_) return;
  // Must run before playerId_ changes, or the old player's values would be stored under the new
  // id.
  if (!playerId_.empty()) PropertyStore::Save();
  playerId_ = PlayerState::me->PlayerId;
  load_(PropertyStore::Stored(), playerId_);
}
