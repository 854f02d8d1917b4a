#pragma once

#include "engine/objects/SceneEvent.h"
#include "engine/widgets/MeshEffect.h"
#include "engine/widgets/Text.h"

class Button;

/// Shows the text beside it letter by letter, as somebody speaks. The text is laid out whole from
/// the start, so that no word changes its line on the way.
class AutoType : public MeshEffect {
 public:
  int lettersPerFrame = 3;
  float delayedStart = 1;        ///< seconds
  Handle<Button> speedUpButton;  ///< shows all at once
  SceneEvent<> onStart;          ///< it was enabled
  SceneEvent<> onComplete;

  void SetCurrentUIText(const std::string& text);
  void ShowAllText();

  void ModifyMesh(Triangles& mesh) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  Text& Target() const;
  void StartTyping();
  Task Type();

  int shown_ = 0;  // 16-bit units, tags included
};
