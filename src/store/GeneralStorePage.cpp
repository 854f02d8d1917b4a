#include "engine/objects/Members.h"
#include "engine/widgets/Canvas.h"
#include "model/store/OpenStore.h"
#include "ui/pages/GuiPage.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/OverlaySystem.h"

namespace {

/// s_dialog_general_store is a menu page where CardStorePageParameters open it, and otherwise a
/// dialog for who lacks something.
class GeneralStorePage : public GuiPageContent {
 public:
  std::vector<Handle<SceneObject>> ofMenu, ofDialog;  ///< seen only there

 protected:
  void OnShow(const GuiPageParameters& parameters) override {
    const bool isMenu = parameters.As<CardStorePageParameters>();
    for (const Handle<SceneObject>& one : ofMenu) one->SetActive(isMenu);
    for (const Handle<SceneObject>& one : ofDialog) one->SetActive(!isMenu);
    if (!isMenu) return;
    Object().Get<Canvas>()->sortingOrder = int(GuiPageSortOrder::Menu);
    OverlaySystem::ShowOnlyPages({});
  }
  void OnReturn(const GuiPageParameters& parameters) override { OnShow(parameters); }
};
MEMBERS(GeneralStorePage, ofMenu, ofDialog)

}  // namespace
