#pragma once

#include <optional>

#include "chat/Ear.h"
#include "engine/objects/SceneEvent.h"
#include "model/chat/ChatContact.h"
#include "ui/lists/DynamicListView.h"

/// A player of the chat: found by his name, or chosen for a new room.
class ChatContactView : public ItemView<Ref<ChatContact>> {
 public:
  Bindable<std::string> PlayerName;
  Bindable<std::string> PlayerId;  ///< in the game
  Bindable<bool> IsOnline;
  /// The room that he is chosen for is not for him: he is of another world, or alliance.
  Bindable<bool> NotInTharnum, NotInAlliance;
  Event<const Ref<ChatContact>&> _onRemove;

  void Refresh() override;
  void SetRoomScope(Chat::RoomScope scope);

  // What buttons do.
  void StartConversation();
  void RemoveContact() { _onRemove(Item()); }

 protected:
  void OnItemChanged() override;

 private:
  std::optional<Ear> ear_;
};
