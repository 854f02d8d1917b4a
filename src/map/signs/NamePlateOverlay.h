#pragma once

#include "assets/BindableAsset.h"
#include "engine/assets/Sprite.h"
#include "engine/math/Colour.h"
#include "map/signs/TileOverlay.h"

class Player;

/// Names what stands on a tile: whose city or ark it is, or which objective and who holds it. Of
/// the tile that the player has chosen it also names the owner where only land is. A tap leads to
/// the player whom it names, or to the player's own ark.
class NamePlateOverlay : public TileOverlay {
 public:
  Bindable<std::string> Name;
  Bindable<bool> IsPlayer;  ///< the name is one's, which matters from far away too
  Bindable<int> Level;
  Bindable<bool> HasLevel;
  /// The owner's alliance, or who holds the objective, in the colour in which he stands to the
  /// player.
  Bindable<std::string> Holder;
  Bindable<bool> HasHolder;
  Bindable<Colour> HolderColour;
  BindableAsset<Sprite> MemberLevelIcon;  ///< the owner's role in his alliance
  BindableAsset<Sprite> RaceRestriction;  ///< the only race that may fight there
  Bindable<bool> ShowConqueror;           ///< somebody holds the owner
  Bindable<bool> HasProfile;

  bool IsMeantFor(const ::Tile& tile) const override;
  void GoToOwnerPlayerProfile();

  /// In his alliance; 0 without one.
  static std::int32_t IconOfRole(const Player& player);

 protected:
  void OnEnable() override;
  void Refresh() override;

 private:
  void ShowOwner();
  void ShowObjective();

  std::string player_;
};
