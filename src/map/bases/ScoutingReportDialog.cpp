#include "engine/objects/Members.h"
#include "map/bases/ScoutingDialog.h"
#include "model/bases/Base.h"

namespace {

/// The objectives that the scouts have found.
class ScoutingReportDialog : public GuiPageContent {
 public:
  Bindable<std::vector<Ref<Base>>> Objectives;
  Bindable<bool> FoundObjectives;

 protected:
  void OnShow(const GuiPageParameters& parameters) override {
    const auto* opened = parameters.As<ScoutingReportDialogParameters>();
    if (!opened) return;
    std::vector<Ref<Base>> found;
    for (const Ref<Tile>& tile : opened->Objectives) found.push_back(New<Base>(*tile));
    FoundObjectives = !found.empty();
    Objectives = std::move(found);
  }
};
MEMBERS(ScoutingReportDialog, Objectives, FoundObjectives)

}  // namespace
