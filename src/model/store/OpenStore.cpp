/*
 * Answers a click by moving to the store page, with StoreFilter as the filter it starts with.
 */
#include "model/store/OpenStore.h"

#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(OpenStore, StoreFilter, ReplaceCurrent)

void OpenStore::OnClick() {
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_dialog_general_store, CardStorePageParameters{StoreFilter}},
      {.replaceCurrent = ReplaceCurrent});
}
