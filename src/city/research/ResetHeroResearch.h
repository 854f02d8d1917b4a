#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

/// Takes back all research of the player's hero, for a price. He gets its points back.
class ResetHeroResearch : public Component {
 public:
  Bindable<bool> OwnsHeroResearch;
  Bindable<bool> AwaitingResponse;
  Bindable<bool> CanReset;  // there is some, and the server has nothing to answer
  Bindable<ResourceAmount> Cost;
  Bindable<bool> CanAfford;

  /// The player confirms it, and pays. What he would have too much of without the research is in
  /// the way: he is told then.
  void RequestReset();

 protected:
  void OnEnable() override;

 private:
  void Refresh();
  void CheckAndPay();
  void Reset();
};
