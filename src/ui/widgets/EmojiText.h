#pragma once

#include "engine/widgets/Text.h"
#include "ui/widgets/EmojiManager.h"

class RawImage;

/// A text with emojis in it, each a picture over a wide space. It can be the display of an input
/// field: what that writes into `text` keeps its length, so that the caret finds its place.
class EmojiText : public Text {
 public:
  /// Takes the place of `text`, which then holds what is laid out.
  Property<std::string> parsedText{this};

 protected:
  void OnCreate() override;
  void OnLateUpdate() override;
  void OnChanged(const void* property) override;

 private:
  void Show(std::string written, bool keepsLength);

  std::vector<EmojiManager::Place> emojis_;
  std::vector<Handle<RawImage>> pictures_;
};
