#pragma once

#include "model/cards/Card.h"
#include "ui/lists/DynamicListView.h"

class Animator;
class BoxCollider2D;
class CardDrawRevealOverlay;

/// A drawn card that lies face down until it is touched or swiped over. It turns over once, the
/// rarer the slower; after that a touch shows its details.
class RevealableCard : public ItemView<Ref<Card>> {
 public:
  Handle<Animator> RevealAnimator;  ///< has a state for each rarity, by its name
  Handle<BoxCollider2D> Collider;   ///< for swipes, until it has been turned over

  void RevealCard();
  bool Revealed() const { return side_ != Side::Down; }
  bool IsTurning() const { return side_ == Side::Turning; }
  /// For the animations, at their end.
  void RevealEnded();
  void OnTouched();

 protected:
  void OnItemChanged() override;

 private:
  CardDrawRevealOverlay& Page() const;

  enum class Side { Down, Turning, Up };
  Side side_{};
};
