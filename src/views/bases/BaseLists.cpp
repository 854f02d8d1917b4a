/*
 * Labels the entries of the base selector, with empty text for a null base.
 */
#include "views/bases/BaseLists.h"

MEMBERS(BaseListView)
MEMBERS(BaseSelectorView)

std::string BaseSelectorView::GetLabel(const Ref<Base>& base) const {
  return base ? base->GetName(true) : "";
}
