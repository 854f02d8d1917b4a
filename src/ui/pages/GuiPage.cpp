/*
 * Takes one page from its registration through showing and hiding to unloading, and tells its
 * scripts of each step. Show leads to ShowNow, at once or after the wait in ShowOnceDownloaded;
 * Hide turns the objects off, at once or after FadeAway. isOpen_ holds from Show to Hide, isShown_
 * only once the contents are being told, and isFading_ while a hidden page can still be seen. The
 * opening numbers decide whether the contents hear OnShow or OnReturn.
 */
#include "ui/pages/GuiPage.h"

#include "assets/BundleDownload.h"
#include "engine/objects/Members.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Log.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasGroup.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(GuiPage, category, sortOrder, sortOrderOffset, objectsToActivate, fadesFor,
        prohibitBackButtonUse, backButton, blockToastTriggering, blockIfMenuVisible,
        blockIfDialogVisible, requireAllAssetBundles, interruptsTutorial, setAsActiveScene,
        doNotUnload, doNotRunCleanup, unloadWhenHidden, onShow, onHide, onReset)
ENUM_MEMBERS(GuiPageSortOrder, Background, BackgroundParticle, BackgroundOverlay, Menu,
             MenuParticle, MenuOverlay, Dialog, DialogParticle, DialogOverlay)

void GuiPage::OnCreate() {
  canvas_ = Object().Get<Canvas>();
  group_ = Object().Get<CanvasGroup>();
  contents_ = Object().GetAllInChildren<GuiPageContent>();
  const std::string& scene = Object().GetScene()->name;
  // The name of an example scene need not have a page type, and SceneNameToPageType would throw
  // then.
  if (IsExample()) return;
  identifier_ = GuiList::SceneNameToIdentifier(scene);
  type_ = GuiList::SceneNameToPageType(scene);
}

// GuiPageLoader::LoadScene waits for this registration before it counts the page as loaded.
void GuiPage::OnStart() { IsExample() ? Show({}) : GuiPageLoader::RegisterPage(*this); }

bool GuiPage::IsExample() const { return Object().GetScene()->name.starts_with("example"); }

void GuiPage::OnDestroy() {
  // Cleared before UpdateToasts, which looks at the open pages: this one must no longer block
  // toasts.
  isOpen_ = false;
  GuiPageLoader::UpdateToasts();
}

int GuiPage::NewOpening() {
  static Global<int> last;
  return last = last + 1;
}

void GuiPage::Show(const GuiPageData& page) {
  // The old fade would otherwise go on and deactivate the objects of the page that has just been
  // shown again.
  fading_.Stop();
  if (isFading_) EndFading();
  parameters_ = page.parameters;
  opening_ = page.opening;
  if (canvas_) canvas_->sortingOrder = int(sortOrder) + sortOrderOffset;
  isOpen_ = true;
  Render(true);
  // An earlier Show may still be waiting for the bundles, and would call ShowNow a second time.
  download_.Stop();
  bool waits = requireAllAssetBundles &&
               BundleDownload::downloadState != BundleDownload::DownloadStates::DownloadComplete;
  if (waits) {
    download_ = StartTask(ShowOnceDownloaded());
  } else {
    ShowNow();
  }
}

Task GuiPage::ShowOnceDownloaded() {
  {
    // The inner scope ends the spinner and its message before ShowNow tells the contents.
    BlockingSpinner spinner;
    const std::string text = StringTable::GetString(Strings::DOWNLOADING_ASSETS_WAIT);
    spinner.SetMessage(text);
    while (BundleDownload::downloadState != BundleDownload::DownloadStates::DownloadComplete) {
      if (BundleDownload::Instance) {
        spinner.SetMessage(
            Format("{0} {1:N0}%", text,
                   BundleDownload::Instance->Figures().LowPriorityDownloadProgress()));
      }
      co_await NextFrame();
    }
  }
  ShowNow();
}

void GuiPage::ShowNow() {
  isShown_ = true;
  // The exchange stores this opening and yields the one the contents heard of last. If they heard
  // of 7, then 7 again is a return and 8 is new. After 8, going back to 7 gives OnShow, since they
  // now show 8, but isComingBack_ is true because 7 <= 8.
  const bool showsItStill =
      opening_ != 0 && opening_ == std::exchange(openingOfContents_, opening_);
  // Compared before the next line raises newestOpening_, or every numbered opening would seem to
  // come back.
  isComingBack_ = opening_ != 0 && opening_ <= newestOpening_;
  newestOpening_ = std::max(newestOpening_, opening_);
  // Hide stops listening to the systems, so a block from the last time would otherwise never be
  // lifted.
  SetInteractable(true);
  if (setAsActiveScene) {
    previousActiveScene_ = Scenes::Active();
    Scenes::SetActive(Object().GetScene());
  }
  Guarded([&] { return Name() + ", onShow"; }, [&] { onShow(); });
  if (!showsItStill) {
    for (const Handle<SceneObject>& object : objectsToActivate) {
      if (object) object->CountAsNew();  // it may have shown something else a moment ago
    }
  }
  SetObjectsActive(true);
  TellContents([&](GuiPageContent& content, const GuiPageParameters& parameters) {
    // Set before the hook, so that events raised within it already reach the listeners of
    // ListenWhileOpen.
    content.isOpen_ = true;
    showsItStill ? content.OnReturn(parameters) : content.OnShow(parameters);
  });
  // Hide has then already removed the listeners; adding them now would let the systems change a
  // closed page.
  if (!isOpen_) return;  // one of them closed it again
  ListenToSystems(true);
  GuiPageLoader::UpdateToasts();
}

void GuiPage::Hide() {
  ListenToSystems(false);
  download_.Stop();
  isOpen_ = false;
  // A page hidden while it waits for its bundles was never shown, so its scripts hear no OnHide.
  const bool wasShown = std::exchange(isShown_, false);
  if (wasShown) {
    Guarded([&] { return Name() + ", onHide"; }, [&] { onHide(); });
    TellContents([](GuiPageContent& content, const GuiPageParameters& parameters) {
      content.isOpen_ = false;
      content.OnHide(parameters);
    });
  }
  // A Hide during a running fade does neither: the fade goes on and deactivates the objects at its
  // end.
  if (wasShown && fadesFor > 0 && group_) {
    fading_ = StartTask(FadeAway());
  } else if (!isFading_) {
    SetObjectsActive(false);
  }
  // Cleared only after the scripts have had them in OnHide.
  parameters_ = {};
  // Where another scene has become active since, that one stays.
  if (setAsActiveScene && Scenes::Active() == Object().GetScene()) {
    Scenes::SetActive(previousActiveScene_);
  }
  GuiPageLoader::UpdateToasts();
  if (unloadWhenHidden) StartTask(UnloadIfHidden());
}

Task GuiPage::FadeAway() {
  isFading_ = true;
  group_->swallowsTouches = true;
  for (float left = fadesFor; left > 0; left -= Clock::DeltaTime()) {
    // With fadesFor 0.5 and 0.25 seconds left, the opacity is 0.5.
    group_->opacity = left / fadesFor;
    co_await NextFrame();
  }
  EndFading();
}

// Runs at the end of a fade, or from Show to cut it short, and leaves the group as the next
// opening needs it: opaque and no longer swallowing touches.
void GuiPage::EndFading() {
  isFading_ = false;
  group_->swallowsTouches = false;
  Render(true);
  SetObjectsActive(false);
}

Task GuiPage::UnloadIfHidden() {
  // A page that is hidden and shown again within the same frame stays loaded.
  co_await NextFrame();
  if (!isOpen_) GuiPageLoader::UnloadScene(*this);
}

void GuiPage::Reset(const GuiPageParameters& parameters) {
  if (parameters) parameters_ = parameters;
  if (!isShown_) return;  // it still waits, and will show these
  Guarded([&] { return Name() + ", onReset"; }, [&] { onReset(); });
  TellContents([](GuiPageContent& content, const GuiPageParameters& parameters) {
    content.OnReset(parameters);
  });
}

template <class Hook>
void GuiPage::TellContents(const Hook& hook) {
  // A copy, since a hook may close the page: Hide clears parameters_ while the remaining scripts
  // still have to hear the same ones.
  const GuiPageParameters parameters = parameters_;
  for (const Handle<GuiPageContent>& content : std::vector(contents_)) {
    if (!content) continue;
    Guarded([&] { return Name() + ", page script on " + content->Name(); },
            [&] { hook(*content, parameters); });
  }
}

void GuiPage::ListenToSystems(bool listen) {
  auto change = [&](Event<>& event, Callback<void()> listener) {
    // Removed first even when listening, so that a second Show without a Hide between them doesn't
    // add the listener twice.
    event -= listener;
    if (listen) event += listener;
  };
  if (blockIfMenuVisible) {
    change(MenuSystem::OnSystemOpened, {this, &GuiPage::Block});
    change(MenuSystem::OnSystemClosed, {this, &GuiPage::Use});
  }
  if (blockIfDialogVisible) {
    change(DialogSystem::OnSystemOpened, {this, &GuiPage::Block});
    change(DialogSystem::OnSystemClosed, {this, &GuiPage::Use});
  }
}

void GuiPage::SetObjectsActive(bool active) {
  for (const Handle<SceneObject>& object : std::vector(objectsToActivate)) {
    if (object) object->SetActive(active);
  }
}

void GuiPage::SetInteractable(bool interactable) {
  if (group_) group_->interactable = interactable;
}

void GuiPage::Render(bool visible) {
  if (group_) group_->opacity = visible ? 1 : 0;
}

NavigationCollector::Page GuiPage::ForMetrics() {
  // The scripts are asked when the callback is called, so the metrics tell of the page as it is
  // then.
  return {.id = identifier_,
          .category = category,
          .GatherPageMetrics = {this, [this](VNPlugin::TelemetryParams& metrics) {
                                  for (const Handle<GuiPageContent>& content : contents_) {
                                    if (content) content->GatherPageMetrics(metrics);
                                  }
                                }}};
}
