#include "ui/pages/GuiPageCache.h"

#include "engine/objects/Members.h"
#include "ui/pages/GuiPageLoader.h"

MEMBERS(GuiPageCache, pagesToCache)

void GuiPageCache::OnCreate() {
  for (GuiPageIdentifier page : pagesToCache) GuiPageLoader::LoadPage(page);
}
