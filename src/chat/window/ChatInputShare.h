#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/SceneEvent.h"

class InputField;

/// Beside a text field of the chat: what the player has begun to write in one of them, he goes on
/// with in the next. On a keyboard he sends a line with Enter, and writes on.
class ChatInputShare : public Component {
 public:
  SceneEvent<> onEnter;

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void OnEndEdit();
  void OnDraftChanged();
  InputField& Field() const;
};
