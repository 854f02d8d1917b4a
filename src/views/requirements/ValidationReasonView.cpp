#include "protocol/Shared.h"
#include "texts/OptionallyLocalisedString.h"
#include "ui/lists/DynamicListView.h"

namespace {

/// A rule that the server has checked, and whether it is kept: for a place to teleport to, for
/// example.
class ValidationReasonView : public ItemView<Server::ValidationReason> {
 public:
  Bindable<std::string> Text;
  Bindable<bool> Valid;

  void Refresh() override;
};

class ValidationReasonListView : public DynamicListView<ValidationReasonView> {};

}  // namespace

MEMBERS(ValidationReasonView, Text, Valid)
MEMBERS(ValidationReasonListView)

void ValidationReasonView::Refresh() {
  ItemView::Refresh();
  Text = Item().reason ? OptionallyLocalisedString(*Item().reason).ToString() : "";
  Valid = Item().isSatisfied;
}
