/*
 * Loads the scenes of pages one after another, knows which are loaded, and unloads them. LoadPage
 * answers from the registry or queues a request, and a single LoadQueued task empties that queue.
 * The page in a loaded scene calls RegisterPage, which ends the wait in LoadScene. UnloadPage
 * takes a page out of the page systems before its scene goes, and RemoveExcessUIPages puts this
 * off until nothing is loading and the server has answered.
 */
#include "ui/pages/GuiPageLoader.h"

#include <algorithm>
#include <deque>

#include "assets/BundleDownload.h"
#include "assets/BundleRegistry.h"
#include "core/LoadingScreen.h"
#include "core/device/FeatureSupport.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/VNOutput.h"
#include "diagnostics/native/NativePlugin.h"
#include "engine/language/Dictionary.h"
#include "engine/objects/Members.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Log.h"
#include "engine/widgets/Canvas.h"
#include "engine/world/Camera.h"
#include "engine/world/Screen.h"
#include "enums/GuiPageIdentifier.h"
#include "net/GameLine.h"
#include "texts/StringTable.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

MEMBERS(GuiPageLoader, uiCamera)
ENUM_MEMBERS(MemoryManagement, None, Normal, Moderate, Aggressive)

Global<MemoryManagement> GuiPageLoader::memoryManagement{MemoryManagement::Normal};
Global<Event<>> GuiPageLoader::PageLoadStarted, GuiPageLoader::PageLoadComplete;
Global<Event<GuiPageIdentifier, const std::string&>> GuiPageLoader::PageLoadFailed;
Global<Event<bool, GuiPageLoader::BackgroundWork>> GuiPageLoader::PageLoadPreprocess;
Global<Bindable<bool>> GuiPageLoader::BlocksToasts;

namespace {

constexpr double kPauseBetweenLoads = 0.1;
/// What the server tells of an order may follow its acknowledgement.
constexpr double kSecondsForNews = 1;
/// A scene that is loaded has so long to come up with its page.
constexpr double kSecondsToRegister = 5;

struct Request {
  GuiPageIdentifier identifier;
  GuiPageLoader::WhenLoaded whenLoaded;
  bool reported = false;  // that its bundle is missing
};

struct State {
  Dictionary<GuiPageIdentifier, Handle<GuiPage>> pages;
  std::deque<Request> queue;
  // The listeners of PageLoadPreprocess hold the shares; once it has expired, all of them are
  // done.
  std::weak_ptr<void> backgroundWork;
  std::vector<Handle<GuiPage>> excess;  // that go once everything is answered, unless they are used
};
Global<State> state;

std::vector<Handle<GuiPage>> LoadedPages() {
  std::vector<Handle<GuiPage>> all;
  for (const auto& [identifier, page] : state.pages) {
    if (page) all.push_back(page);
  }
  return all;
}

bool IsSceneReady(GuiPageIdentifier identifier) {
  auto scene = std::int32_t(identifier);
  // A scene that belongs to no bundle has nothing to wait for.
  return !BundleRegistry::FindAssetInfo(scene) || BundleDownload::IsSceneBundleReady(scene);
}

std::string Describe(GuiPageIdentifier identifier) { return "Page " + EnumName(identifier); }

void Answer(const Request& request, GuiPage& page) {
  Guarded([&] { return Describe(request.identifier) + ", loaded"; },
          [&] { request.whenLoaded(page); });
}

void GiveUp(GuiPageIdentifier identifier) {
  // Requests for the same page that came in meanwhile go too, or each would load it and fail
  // again. Their whenLoaded is not called; the page systems hear of the failure instead.
  std::erase_if(state.queue, [&](const Request& r) { return r.identifier == identifier; });
  MenuSystem::OnLoadFailed(identifier);
  DialogSystem::OnLoadFailed(identifier);
  OverlaySystem::OnLoadFailed(identifier);
}

/// Any system may show any page: the menus have s_dialog_general_store.
bool MayGo(const GuiPage& page) {
  // A hidden page may still be wanted, under another dialog or as a recent menu, so IsOpen alone
  // doesn't decide.
  return !page.doNotUnload && !page.IsOpen() && !DialogSystem::PageIsOpen(page.Identifier()) &&
         !MenuSystem::IsOnRecentMenuList(page.Identifier());
}

}  // namespace

static MemoryManagement ManagementOfDevice() {
  using enum FeatureSupport::FeatureType;
  const auto has = &FeatureSupport::IsFeatureSupported;
  // The first match wins, so a device with both the aggressive and the moderate feature gets
  // Aggressive.
  return has(AggressiveMemoryManagement) ? MemoryManagement::Aggressive
         : has(ModerateMemoryManagement) ? MemoryManagement::Moderate
         : has(NoMemoryManagement)       ? MemoryManagement::None
                                         : MemoryManagement::Normal;
}

void GuiPageLoader::OnCreate() {
  MonoSingleton::OnCreate();
  // A second instance must not add the handlers again or start on the shared queue.
  if (Instance != this) return;
  GameFacts::OpenMenuPage = Callback<GuiPageIdentifier()>(&MenuSystem::CurrentlyOpenPage);
  GameFacts::OpenDialogPage = Callback<GuiPageIdentifier()>(&DialogSystem::CurrentlyOpenPage);
  memoryManagement = ManagementOfDevice();
  NativePlugin::MemoryLow += {this, &GuiPageLoader::OnMemoryLow};
  // What they have put together is in the old language.
  StringTable::StringsTableHandlers += {this, [] { RemoveExcessUIPages(); }};
  // Takes up what was asked for before there was an instance.
  WorkOnQueue();
}

void GuiPageLoader::ReturnToLoadingPage() {
  DialogSystem::SetReady(false);  // the next pop-up would take the place of the last
  DialogSystem::CloseAllPages();
  DialogSystem::SetReady(true);
  OverlaySystem::HideAllPages();
  MenuSystem::ForgetSnapshot();
  // Dialogs and overlays are gone by now in either case; only the menus stay as they are when the
  // loading page is already open.
  if (MenuSystem::CurrentlyOpenPage() == GuiPageIdentifier::s_menu_loading_page) return;
  MenuSystem::CloseAllPages();
  LoadingScreen::Current->MoveToPage({});
}

void GuiPageLoader::OnMemoryLow(bool again) {
  memoryManagement = MemoryManagement::Aggressive;
  Screen::FreeUnused();
  // The first warning only frees what is unused; a repeated one costs loaded pages.
  if (again) RemoveExcessUIPages();
}

void GuiPageLoader::LoadPage(GuiPageIdentifier identifier, WhenLoaded whenLoaded) {
  // For a loaded page, whenLoaded runs before LoadPage returns, so the caller must be ready for it
  // by then.
  if (Handle<GuiPage> page = GetLoadedPage(identifier)) return whenLoaded(*page);
  state.queue.push_back({identifier, std::move(whenLoaded)});
  if (Instance) Instance->WorkOnQueue();
}

void GuiPageLoader::LoadPageOverBackground(GuiPageIdentifier identifier, WhenLoaded whenLoaded) {
  StartBackgroundProcesses(true);
  // StartBackgroundProcesses has dropped its own share on return. If the work has not expired, a
  // listener has kept one and is still busy.
  if (!Instance || state.backgroundWork.expired()) return LoadPage(identifier, whenLoaded);
  Instance->StartTask(Instance->LoadOnceBackgroundIsReady(identifier, std::move(whenLoaded)));
}

Task GuiPageLoader::LoadOnceBackgroundIsReady(GuiPageIdentifier identifier, WhenLoaded whenLoaded) {
  BlockingSpinner spinner;
  co_await Until([] { return state.backgroundWork.expired(); });
  LoadPage(identifier, whenLoaded);
}

void GuiPageLoader::StartBackgroundProcesses(bool active) {
  BackgroundWork work = state.backgroundWork.lock();
  // state holds only a weak pointer, so work keeps the share alive while the event runs and the
  // listeners can copy it. If earlier work still runs, its share is passed on, and the wait covers
  // both.
  if (!work) state.backgroundWork = work = std::make_shared<char>();
  PageLoadPreprocess(active, work);
}

bool GuiPageLoader::IsLoading() { return Instance && !Instance->loading_.expired(); }

void GuiPageLoader::WorkOnQueue() {
  // One task is enough: it also takes what is queued while it runs.
  if (!loading_.expired() || state.queue.empty()) return;
  // The share goes into the task's parameter and loading_ doesn't keep it alive. It expires when
  // the task ends, however that happens, and IsLoading turns false with it.
  std::shared_ptr<void> loading = std::make_shared<char>();
  loading_ = loading;
  StartTask(LoadQueued(std::move(loading)));
}

Task GuiPageLoader::LoadQueued(std::shared_ptr<void>) {
  BlockingSpinner spinner;
  while (!state.queue.empty()) {
    // Moved out before the first wait, since the queue can grow or shrink while the task is
    // suspended.
    Request request = std::move(state.queue.front());
    state.queue.pop_front();
    // The same page may be queued twice; the second request is answered here, once the first has
    // loaded it.
    if (Handle<GuiPage> page = GetLoadedPage(request.identifier)) {
      Answer(request, *page);
      continue;
    }
    if (!IsSceneReady(request.identifier)) {  // others may have theirs
      // Reported once per request, and only when no other request is left to go on with.
      if (state.queue.empty() && !std::exchange(request.reported, true)) {
        VNOutput::LogError("Attempting to load scene before bundle is ready: " +
                           GuiList::IdentifierToSceneName(request.identifier));
      }
      // To the back, so that it holds up nobody: with A not ready and B ready, the queue A, B
      // becomes B, A, and B is loaded after the next frame.
      state.queue.push_back(std::move(request));
      co_await NextFrame();
      continue;
    }
    PageLoadStarted();
    std::string error;
    co_await LoadScene(request.identifier, error);
    // Follows a failed load as well, before PageLoadFailed.
    PageLoadComplete();
    if (Handle<GuiPage> page = GetLoadedPage(request.identifier)) {
      Answer(request, *page);
    } else {
      // The page systems have dropped the page before the listeners of PageLoadFailed hear of it.
      GiveUp(request.identifier);
      PageLoadFailed(request.identifier, error);
    }
    co_await Seconds(kPauseBetweenLoads);
  }
}

// error refers to a local of LoadQueued, which lives on because that task awaits this one.
Task GuiPageLoader::LoadScene(GuiPageIdentifier identifier, std::string& error) {
  const std::string scene = GuiList::IdentifierToSceneName(identifier);
  Ref<const SceneChange> change = Scenes::Load(scene);
  co_await Until([&] { return change->done; });
  error = change->error;
  if (!error.empty()) co_return;  // the engine has reported it

  const double end = Clock::RealTime() + kSecondsToRegister;
  const auto isGone = [&] { return !Scenes::Find(scene); };  // it was unloaded at once
  // A loaded scene is not enough, since its page registers only in OnStart. The deadline keeps a
  // scene without a page from holding up the queue for good.
  co_await Until([&] { return IsLoaded(identifier) || isGone() || Clock::RealTime() > end; });
  if (IsLoaded(identifier)) co_return;
  error = "Scene " + scene + " has no page";
  if (isGone()) co_return;
  VNOutput::LogError(error);
  // UnloadScene needs a registered page, so this scene has to be unloaded by name here.
  Scenes::Unload(scene);
}

void GuiPageLoader::RegisterPage(GuiPage& page) {
  state.pages[page.Identifier()] = page;
  if (!Instance || !Instance->uiCamera) return;
  if (Handle<Canvas> canvas = page.Object().Get<Canvas>()) canvas->camera = Instance->uiCamera;
}

Handle<GuiPage> GuiPageLoader::GetLoadedPage(GuiPageIdentifier identifier) {
  const Handle<GuiPage>* page = state.pages.Find(identifier);
  return page ? *page : Handle<GuiPage>();
}

void GuiPageLoader::UnloadPage(GuiPageIdentifier identifier) {
  Handle<GuiPage> page = GetLoadedPage(identifier);
  if (!page) return;
  DialogSystem::ClosePages({identifier});
  OverlaySystem::HidePage(identifier);
  MenuSystem::RemoveFromRecentList(identifier);
  // Closing the page runs its scripts, and the page may be gone after that.
  if (!page) return;
  // Also for a page that none of the systems had open: without a Show before it, its scripts hear
  // nothing.
  page->Hide();
  UnloadScene(*page);
}

void GuiPageLoader::UnloadAllPages(const std::vector<GuiPageIdentifier>& except) {
  // Identifiers rather than pages, since unloading one may take others with it; UnloadPage looks
  // each up again and skips those that are gone.
  std::vector<GuiPageIdentifier> all;
  for (const Handle<GuiPage>& page : LoadedPages()) {
    if (std::find(except.begin(), except.end(), page->Identifier()) == except.end()) {
      all.push_back(page->Identifier());
    }
  }
  DialogSystem::ClosePages(all);  // together, so that none shows the next
  for (GuiPageIdentifier identifier : all) UnloadPage(identifier);
}

void GuiPageLoader::RemoveExcessUIPages() {
  if (!Instance) return;
  // Replaced even while a removal is waiting, so the latest call decides which pages may go. Pages
  // loaded after it are kept.
  state.excess = LoadedPages();
  if (Instance->removing_) return;
  Instance->removing_ = Instance->StartTask(Instance->RemoveExcessOnceAnswered());
}

Task GuiPageLoader::RemoveExcessOnceAnswered() {
  const auto isQuiet = [] { return !IsLoading() && GameLine::HasAnsweredAll(); };
  do {
    // The second that follows may bring new loads or orders; then the wait starts over.
    co_await Until(isQuiet);
    co_await Seconds(kSecondsForNews);
  } while (!isQuiet());
  for (const Handle<GuiPage>& page : std::exchange(state.excess, {})) {
    // Asked just before each page goes, since it may have been opened during the wait or by the
    // unloading of another.
    if (page && MayGo(*page)) UnloadPage(page->Identifier());
  }
}

void GuiPageLoader::UnloadScene(GuiPage& page) {
  const Handle<GuiPage>* registered = state.pages.Find(page.Identifier());
  // Scenes are unloaded by name, so a page that was replaced in the registry must not take its
  // successor's scene with it. A second call for the same page ends here too.
  if (!registered || *registered != &page) return;
  // Removed before the scene is gone, so that a LoadPage from now on loads it anew instead of
  // getting the page that is going.
  state.pages.Remove(page.Identifier());
  Scenes::Unload(page.Object().GetScene()->name);
}

void GuiPageLoader::UpdateToasts() {
  // Worked out anew from all loaded pages instead of counted, so that it depends on no pairing of
  // Show and Hide. One open page that blocks is enough.
  const std::vector<Handle<GuiPage>> pages = LoadedPages();
  const bool blocks = std::ranges::any_of(pages, [](const Handle<GuiPage>& page) {
    return page->IsOpen() && page->blockToastTriggering;
  });
  // Who has blocked them until the next page shows or hides relies on being told.
  if (BlocksToasts == blocks) return BlocksToasts.MarkChanged();
  BlocksToasts = blocks;
}
