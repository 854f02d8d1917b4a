#include "engine/animation/Animator.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"

namespace {

/// On what floats over the city and waits for the player: plays the object's animator again now and
/// then, and never that of two at a time.
class HopInTurn : public Listed<HopInTurn> {
 public:
  float secondsBetweenHops = 2;

 protected:
  void OnEnable() override;

 private:
  Task Hop();
};

}  // namespace

MEMBERS(HopInTurn, secondsBetweenHops)

void HopInTurn::OnEnable() {
  Listed::OnEnable();
  StartTask(Hop());
}

Task HopInTurn::Hop() {
  for (;;) {
    co_await Seconds(secondsBetweenHops);
    // Everybody looks once while it is anybody's turn.
    const auto turn = std::size_t(Clock::Time() / double(secondsBetweenHops));
    const std::vector<HopInTurn*>& all = All();
    if (all[turn % all.size()] != this) continue;
    const Handle<Animator> animator = Object().Get<Animator>();
    animator->PlayAt(animator->State().hash, 0);
  }
}
