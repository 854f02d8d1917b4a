#include "assets/BundleDownload.h"
#include "core/MonoSingleton.h"
#include "core/ResourceUtils.h"
#include "core/StartTimes.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "enums/GuiPageIdentifier.h"
#include "session/AuthenticationManager.h"
#include "texts/StringTable.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"

namespace {

/// Leads from the first picture to the sign-in: opens the scenes that run behind all pages, and
/// waits until pages and texts can be shown.
class EntryPoint : public MonoSingleton<EntryPoint> {
 public:
  /// Beside its own scene and the services.
  std::vector<std::string> scenes;

  /// The first page is open.
  static Global<Event<>> OnLoadingComplete;

 protected:
  bool ErrorOnDuplicate() const override { return false; }
  void OnStart() override;

 private:
  Task LoadGameScenes();
};

/// What the player sees before the first page.
class BootUI : public Component {
 protected:
  void OnCreate() override;
};

}  // namespace

MEMBERS(EntryPoint, scenes)
MEMBERS(BootUI)

Global<Event<>> EntryPoint::OnLoadingComplete;

void EntryPoint::OnStart() { StartTask(LoadGameScenes()); }

Task EntryPoint::LoadGameScenes() {
  std::vector<Ref<const SceneChange>> changes;
  for (const std::string& scene : scenes) changes.push_back(Scenes::Load(scene));
  co_await BundleDownload::WaitOnInstance();
  BundleDownload::Instance->LoadCachedAssetBundles();
  for (const Ref<const SceneChange>& change : changes) {
    co_await Until([&change] { return change->done; });
  }
  co_await GuiPageLoader::WaitOnInstance();
  co_await StringTable::WaitForStrings();
  StartTimes::Reached(StartTimes::Stage::ScenesLoaded);
  AuthenticationManager::BeginAuthentication();
  co_await Until([] { return MenuSystem::CurrentlyOpenPage() != GuiPageIdentifier::None; });
  OnLoadingComplete();
  co_await NextFrame();
  ResourceUtils::FreeUpMemory();
}

void BootUI::OnCreate() {
  EntryPoint::OnLoadingComplete += {this, [this] { Object().Destroy(); }};
}
