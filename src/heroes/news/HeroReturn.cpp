#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "net/PlayerOrder.h"
#include "protocol/Heroes.h"

namespace {

/// Whether the player has asked for his fallen hero's return, and waits for it.
class HeroReturn : public Component {
 public:
  Bindable<bool> IsAwaited;

 protected:
  void OnEnable() override {
    Listen(PlayerOrder::Changed, &HeroReturn::Refresh);
    Refresh();
  }

 private:
  void Refresh() { IsAwaited = PlayerOrder::Of<Server::RequestResurrectHero>().IsOpen(); }
};

}  // namespace

MEMBERS(HeroReturn, IsAwaited)
