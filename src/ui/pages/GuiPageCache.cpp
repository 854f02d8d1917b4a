/*
 * Queues every listed page with the loader when the component is created; they are only loaded,
 * and stay hidden until a page system shows them.
 */
#include <cstdint>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "ui/pages/GuiPageLoader.h"

namespace {

/// Loads pages before the player asks for them.
class GuiPageCache : public Component {
 public:
  std::vector<GuiPageIdentifier> pagesToCache;

 protected:
  void OnCreate() override;
};

}  // namespace

MEMBERS(GuiPageCache, pagesToCache)

void GuiPageCache::OnCreate() {
  for (GuiPageIdentifier page : pagesToCache) GuiPageLoader::LoadPage(page);
}
