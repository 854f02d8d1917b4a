#include <algorithm>
#include <memory>
#include <vector>

#include "core/MonoSingleton.h"
#include "engine/assets/Texture.h"
#include "engine/drawing/Painter.h"
#include "engine/objects/Members.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/RawImage.h"
#include "engine/world/Camera.h"
#include "engine/world/Screen.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

namespace {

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
  void ForgetClosed();
  void ShowLast();
  void LetGameRest();
  void Hide();

  bool wanted_ = false;  // a picture, once all is there
  double settled_ = 0;   // when the menu page has come in
  struct Backdrop {
    std::unique_ptr<Texture> picture;
    int opening = 0;  // of the dialog that stands before it
  };

  std::unique_ptr<Texture> taken_;
  std::vector<Backdrop> shown_;  // the last one is seen
  /// Of the menu page, while the last dialog fades away.
  struct {
    std::unique_ptr<Texture> picture;
    GuiPageIdentifier page{};
    double until = 0;
  } former_;
  std::vector<Handle<Camera>> resting_;
};

}  // namespace

MEMBERS(BlurScreenshot, blurredImage, blurredCanvas)

namespace {

constexpr double kSecondsToComeIn = 0.2;  // as in the animation "page"
constexpr double kSecondsToGo = 0.12;     // as in the template "dialog"

/// Every pixel becomes the mean of those around it.
Picture Smooth(const Picture& picture) {
  const int width = picture.Width(), height = picture.Height();
  Picture smooth(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      int r = 0, g = 0, b = 0;
      for (int i = 0; i < 9; ++i) {
        const Colour8 near = picture.At(std::clamp(x + i % 3 - 1, 0, width - 1),
                                        std::clamp(y + i / 3 - 1, 0, height - 1));
        r += near.r;
        g += near.g;
        b += near.b;
      }
      smooth.Set(x, y, {std::uint8_t(r / 9), std::uint8_t(g / 9), std::uint8_t(b / 9)});
    }
  }
  return smooth;
}

/// An eighth of the size is enough for what is blurred.
Picture Blurred(const Picture& picture) { return Smooth(Smooth(picture.Half().Half().Half())); }

void RenderPages(bool visible) {
  MenuSystem::RenderCurrent(visible);
  OverlaySystem::RenderCurrent(visible);
}

}  // namespace

BlurScreenshot::BlurScreenshot() = default;
BlurScreenshot::~BlurScreenshot() = default;

void BlurScreenshot::OnCreate() {
  MonoSingleton::OnCreate();
  if (Instance != this) return;
  blurredCanvas->SetEnabled(false);
  GuiPageLoader::PageLoadPreprocess += {this, &BlurScreenshot::OnPageLoadPreprocess};
  Screen::Drawn += {this, &BlurScreenshot::Capture};
  DialogSystem::OnPagesUpdated += {this, [this](auto...) { OnPagesUpdated(); }};
  MenuSystem::OnPageChanged += {this, &BlurScreenshot::OnMenuChanged};
  OverlaySystem::OnOverlayChanged += {this, &BlurScreenshot::LetGameRest};
}

void BlurScreenshot::OnPageLoadPreprocess(bool active, const GuiPageLoader::BackgroundWork& work) {
  if (!DialogSystem::ApplyBackgroundProcess()) return Hide();
  if (!active || wanted_ || !Screen::IsSeen()) return;
  // A dialog that closes would be seen in a picture taken now: the one before it returns.
  if (shown_.empty() && former_.picture && Clock::RealTime() < former_.until &&
      former_.page == MenuSystem::CurrentlyOpenPage()) {
    taken_ = std::move(former_.picture);
    return;
  }
  if (shown_.empty() || !DialogSystem::IsClosing()) {
    StartTask(TakePicture(work));
    return;
  }
  taken_.reset();
  ForgetClosed();
  ShowLast();
}

/// The first one shows the page, and is right for every dialog that no other lies behind.
void BlurScreenshot::ForgetClosed() {
  const std::vector<GuiPageData> open = DialogSystem::GetAllPageDatas();
  shown_.erase(std::remove_if(shown_.begin() + 1, shown_.end(),
                              [&](const Backdrop& one) {
                                return std::ranges::count(open, one.opening,
                                                          &GuiPageData::opening) == 0;
                              }),
               shown_.end());
}

Task BlurScreenshot::TakePicture(GuiPageLoader::BackgroundWork) {
  wanted_ = true;
  do {  // again where the page that asks for the dialog is only coming in
    co_await Until([&] { return Clock::RealTime() >= settled_; });
    co_await EndOfFrame();
  } while (Clock::RealTime() < settled_);
  wanted_ = false;
}

void BlurScreenshot::Capture(Painter& painter) {
  if (!wanted_ || Clock::RealTime() < settled_) return;
  taken_ = std::make_unique<Texture>(Blurred(painter.Capture()));
}

/// A dialog that follows at once would stand before a page that can hardly be seen yet.
void BlurScreenshot::OnMenuChanged() {
  settled_ = Clock::RealTime() + kSecondsToComeIn;
  LetGameRest();
}

void BlurScreenshot::OnPagesUpdated() {
  std::unique_ptr<Texture> picture = std::exchange(taken_, nullptr);
  if (!picture || !DialogSystem::ApplyBackgroundProcess()) return;
  shown_.push_back({std::move(picture), DialogSystem::GetAllPageDatas().back().opening});
  ShowLast();
  blurredCanvas->SetEnabled(true);
  LetGameRest();
}

// Also when its pages change behind the dialog.
void BlurScreenshot::LetGameRest() {
  if (shown_.empty()) return;
  RenderPages(false);
  for (const char* tag : {"City Camera", "MainCamera", "City UI Camera"}) {
    const Handle<SceneObject> object = Scenes::FindByTag(tag);
    const Handle<Camera> camera = object ? object->Get<Camera>() : nullptr;
    if (!camera || !camera->Enabled()) continue;
    camera->SetEnabled(false);
    resting_.push_back(camera);
  }
}

void BlurScreenshot::ShowLast() { blurredImage->texture = shown_.back().picture.get(); }

void BlurScreenshot::Hide() {
  if (shown_.empty()) return;
  blurredCanvas->SetEnabled(false);
  blurredImage->texture = nullptr;
  former_ = {std::move(shown_.front().picture), MenuSystem::CurrentlyOpenPage(),
             Clock::RealTime() + kSecondsToGo};
  shown_.clear();
  RenderPages(true);
  // Also those whose page is hidden by now: it will come back.
  for (const Handle<Camera>& camera : std::exchange(resting_, {})) {
    if (camera) camera->SetEnabled(true);
  }
}
