/*
 * The list of pages is read in two opposite ways: as the pages to unload, or, with the flag set,
 * as the exceptions that stay while all others go.
 */
#include <cstdint>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "ui/pages/GuiPageLoader.h"

namespace {

/// Unloads pages each time it is enabled.
class GuiPageUnloader : public Component {
 public:
  std::vector<GuiPageIdentifier> pagesToUnload;
  bool unloadAllPages = false;  ///< all but those

 protected:
  void OnEnable() override;
};

}  // namespace

MEMBERS(GuiPageUnloader, pagesToUnload, unloadAllPages)

void GuiPageUnloader::OnEnable() {
  if (unloadAllPages) return GuiPageLoader::UnloadAllPages(pagesToUnload);
  for (GuiPageIdentifier page : pagesToUnload) GuiPageLoader::UnloadPage(page);
}
