// Components that help texts to fit where they stand.
#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Text.h"
#include "texts/Language.h"

namespace {

/// Shows an ellipsis whenever a text is wider than its place.
class TruncateTextEllipses : public Component {
 public:
  Handle<Text> overflowingTextField;
  Handle<SceneObject> ellipsesObject;
  Handle<RectTransform> commonParent;

 protected:
  void OnStart() override {
    if (overflowingTextField && ellipsesObject && commonParent) return;
    VNOutput::LogError("TruncateTextEllipses initialised with missing fields");
    SetEnabled(false);
  }
  void OnLateUpdate() override {
    ellipsesObject->SetActive(overflowingTextField->PreferredWidth() > commonParent->Size().x);
  }
};
MEMBERS(TruncateTextEllipses, overflowingTextField, ellipsesObject, commonParent)

/// Japanese is broken into lines within its words, which looks ragged in the middle: such a text
/// starts from the left.
class HyphenationSupport : public Component {
 protected:
  void OnEnable() override {
    Listen(Language::OnLanguageChanged, &HyphenationSupport::Align);
    Align();
  }

 private:
  void Align() {
    const Handle<Text> text = Object().Get<Text>();
    if (!text) return;
    if (Language::GetLanguage(LanguagePurpose::UI) != Languages::Japanese) {
      if (previous_) text->alignment = *std::exchange(previous_, std::nullopt);
      return;
    }
    using enum TextAlignment;
    if (previous_) return;
    const TextAlignment now = text->alignment;
    if (now != UpperCentre && now != MiddleCentre && now != LowerCentre) return;
    previous_ = now;
    text->alignment = now == UpperCentre ? UpperLeft : now == MiddleCentre ? MiddleLeft : LowerLeft;
  }

  std::optional<TextAlignment> previous_;
};
MEMBERS(HyphenationSupport)

}  // namespace
