#include "engine/input/EventSystem.h"
#include "engine/objects/Members.h"
#include "engine/widgets/InputField.h"
#include "ui/lists/DropDownBox.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPage.h"

namespace {

/// Closes its dialog at a tap, where the back key would: it stands on the shade around the dialog.
/// As with that key, the first tap only ends what the player does there: he writes, or a list of
/// choices is open.
class CloseDialogBeside : public Component, public PointerDownHandler, public PointerClickHandler {
 public:
  void OnPointerDown(PointerEventData&) override { endsEntry_ = isEntering_; }
  void OnPointerClick(PointerEventData& data) override;

 protected:
  /// The press itself has ended it by the time that anybody hears of the press.
  void OnUpdate() override { isEntering_ = IsEntering(); }

 private:
  static bool IsEntering();

  bool isEntering_ = false, endsEntry_ = false;
};

}  // namespace

MEMBERS(CloseDialogBeside)

bool CloseDialogBeside::IsEntering() {
  const auto focus = EventSystem::current ? EventSystem::current->Selected() : nullptr;
  if (!focus) return false;
  const Handle<InputField> field = focus->Get<InputField>();
  const Handle<DropDownBox> choices = focus->GetInParents<DropDownBox>();
  return (field && field->IsEditing()) || (choices && choices->list->ActiveSelf());
}

void CloseDialogBeside::OnPointerClick(PointerEventData& data) {
  const float moved = (data.position - data.pressPosition).Length();
  const bool isTap = moved <= float(EventSystem::current->dragThreshold);
  if (!isTap || endsEntry_ || !DialogSystem::CanUseBackButton()) return;
  DialogSystem::CloseCurrentPage(Object().GetInParents<GuiPage>()->Identifier());
}
