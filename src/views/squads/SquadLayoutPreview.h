#pragma once

#include "engine/assets/Sprite.h"
#include "model/cards/Card.h"
#include "ui/lists/ItemView.h"

enum class SquadGridTypes : std::int32_t;

/// Where a card stands in its squad: a picture for each place that is filled, and one of its own
/// for the card's. For a card in no squad there are none.
class SquadLayoutPreview : public ItemView<Ref<Card>> {
 public:
  // What the scene sets.
  Handle<Sprite> PopulatedSlotWithThisMonster, PopulatedSlotWithOtherMonster;

  Bindable<Handle<Sprite>> Commander, FrontTop, FrontMiddle, FrontBottom, BackTop, BackMiddle,
      BackBottom;

  void Refresh() override;

 private:
  Handle<Sprite> PictureOf(SquadGridTypes place) const;
};
