/*
 * Completes two asset keys with a name chosen for the bound rarity and looks up a sprite for each,
 * so that Rare leads to "kit/card-rare" and "kit/rarity-rare".
 */
#include "engine/assets/Sprite.h"
#include "engine/content/Assets.h"
#include "engine/objects/Members.h"
#include "enums/Rarities.h"
#include "ui/binding/BinderNode.h"

namespace {

/// The frame of a card and its lozenges, by its rarity.
class RarityImages : public BinderNode {
 public:
  BindReference Rarity;
  Bindable<Handle<Sprite>> Frame, Lozenges;

  void Refresh() override {
    const std::string name = NameOf(Read<Rarities>(Rarity));
    Frame = Assets::Find<Sprite>("kit/card-" + name);
    Lozenges = Assets::Find<Sprite>("kit/rarity-" + name);
  }

 private:
  static std::string NameOf(Rarities rarity) {
    switch (rarity) {
      case Rarities::Uncommon:
        return "uncommon";
      case Rarities::Rare:
        return "rare";
      case Rarities::SuperRare:
        return "superrare";
      // Whatever has no case of its own ends here, so both keys are built from one of four names.
      default:
        return "common";
    }
  }
};
MEMBERS(RarityImages, Rarity, Frame, Lozenges)

}  // namespace
