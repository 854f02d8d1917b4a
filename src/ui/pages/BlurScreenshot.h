#pragma once

#include <memory>
#include <vector>

#include "core/MonoSingleton.h"
#include "ui/pages/GuiPageLoader.h"

class Camera;
class Canvas;
class Painter;
class RawImage;
class Texture;

/// Shows a blurred picture of the game behind a dialog, and lets the game itself rest meanwhile. A
/// dialog over another one has a picture of its own; when it closes, the first one returns.
class BlurScreenshot : public MonoSingleton<BlurScreenshot> {
 public:
  Handle<RawImage> blurredImage;
  Handle<Canvas> blurredCanvas;  ///< below the dialogs

  BlurScreenshot();
  ~BlurScreenshot() override;

 protected:
  void OnCreate() override;

 private:
  void OnPageLoadPreprocess(bool active, const GuiPageLoader::BackgroundWork& work);
  Task TakePicture(GuiPageLoader::BackgroundWork work);
  void Capture(Painter& painter);
  void OnMenuChanged();
  void OnPagesUpdated();
  void ShowLast();
  void LetGameRest();
  void Hide();

  bool wanted_ = false;  // a picture, once all is there
  double settled_ = 0;   // when the menu page has come in
  std::unique_ptr<Texture> taken_;
  std::vector<std::unique_ptr<Texture>> shown_;  // the last one is seen
  std::vector<Handle<Camera>> resting_;
};
