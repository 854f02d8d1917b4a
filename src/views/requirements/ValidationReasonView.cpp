#include "views/requirements/ValidationReasonView.h"

#include "texts/OptionallyLocalisedString.h"

MEMBERS(ValidationReasonView, Text, Valid)
MEMBERS(ValidationReasonListView)

void ValidationReasonView::Refresh() {
  ItemView::Refresh();
  Text = Item().reason ? OptionallyLocalisedString(*Item().reason).ToString() : "";
  Valid = Item().isSatisfied;
}
