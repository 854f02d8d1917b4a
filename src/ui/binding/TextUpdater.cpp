#include "engine/objects/Members.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Log.h"
#include "texts/StringTable.h"
#include "ui/binding/SimpleBinder.h"
#include "ui/lists/ItemView.h"

namespace {

/// When the texts are replaced, since the player has chosen another language for example, what was
/// put together from the old ones is shown anew. What is inactive does so when it is enabled.
class TextUpdater : public Component {
 protected:
  void OnEnable() override { Listen(StringTable::StringsTableHandlers, &TextUpdater::Update); }

 private:
  void Update() {
    Refresh<ItemViewBase>();
    Refresh<BinderNode>();
  }

  template <class T>
  void Refresh() {
    for (const Handle<T>& one : Scenes::FindAll<T>()) {
      if (!one || !one->ActiveAndEnabled()) continue;
      // It follows the others, and may have filled a field in which the player writes.
      if (typeid(*one) == typeid(SimpleBinder)) continue;
      Guarded([&] { return one->Name() + ", new texts"; }, [&] { one->Refresh(); });
    }
  }
};
MEMBERS(TextUpdater)

}  // namespace
