#include "ui/pages/GuiPageUnloader.h"

#include "engine/objects/Members.h"
#include "ui/pages/GuiPageLoader.h"

MEMBERS(GuiPageUnloader, pagesToUnload, unloadAllPages)

void GuiPageUnloader::OnEnable() {
  if (unloadAllPages) return GuiPageLoader::UnloadAllPages(pagesToUnload);
  for (GuiPageIdentifier page : pagesToUnload) GuiPageLoader::UnloadPage(page);
}
