#include "ui/widgets/EmojiText.h"

#include <algorithm>
#include <cmath>

#include "engine/content/Assets.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/RawImage.h"

MEMBERS(EmojiText, parsedText)

void EmojiText::OnCreate() {
  if (!parsedText->empty()) Show(parsedText, false);
}

void EmojiText::OnChanged(const void* property) {
  if (property == &parsedText) Show(parsedText, false);
  if (property == &text) Show(text, true);
  Text::OnChanged(property == &parsedText ? &text : property);
}

void EmojiText::Show(std::string written, bool keepsLength) {
  for (const Handle<RawImage>& picture : pictures_) {
    if (picture) picture->Object().Destroy();
  }
  pictures_.clear();
  emojis_ = EmojiManager::ProcessEmojiString(written, keepsLength);
  text.Silent() = std::move(written);
  for (const EmojiManager::Place& emoji : emojis_) {
    RawImage& picture = SceneObject::NewRect("emoji", GetTransform()).Add<RawImage>();
    picture.texture = Assets::Find<Texture>("emojis");
    picture.textureRect = emoji.picture;
    picture.catchesTouches = false;
    RectTransform& rect = RectTransform::Of(picture);
    rect.anchorMin = rect.anchorMax = rect.pivot = Vector2();
    pictures_.push_back(picture);
  }
}

void EmojiText::OnLateUpdate() {
  if (emojis_.empty()) return;
  const TextLayout& layout = Layout();
  const Font& letters = *font ? *font->get()->font : *Font::Default();
  for (std::size_t i = 0; i < emojis_.size(); ++i) {
    const Handle<RawImage>& picture = pictures_[i];
    if (!picture) continue;
    const auto unit = std::size_t(emojis_[i].unit);
    const bool isSeen = emojis_[i].unit < layout.visibleCharacters && unit < layout.carets.size();
    picture->Object().SetActive(isSeen);
    if (!isSeen) continue;
    const TextLayout::Line& line = layout.lines[std::size_t(layout.carets[unit].line)];
    RectTransform& rect = RectTransform::Of(*picture);
    // The letters may be smaller than they were meant to be.
    const float drawn = std::round(line.height / (letters.Ascent() + letters.Descent()));
    const float side = std::min<float>(size, drawn);
    rect.sizeDelta = Vector2{side, side};
    // Its caret is at the right of it in a line that runs to the left.
    const float left = layout.triangles.vertices[unit * 4].position.x;
    rect.anchoredPosition = Vector2{left, line.bottom + (line.height - side) / 2};
  }
}
