#pragma once

#include "engine/objects/Component.h"
#include "engine/values/Global.h"

class InputField;

/// Beside a text field of the chat: what the player has begun to write in one of them, he goes on
/// with in the next.
class ChatInputShare : public Component {
 public:
  /// Not sent yet.
  static Global<std::string> SharedText;
  /// Gives a text back that could not be sent. One that the player writes meanwhile stays.
  static void Return(const std::string& text);

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  InputField& Field() const;
};
