#pragma once

#include "assets/BindableAsset.h"
#include "engine/assets/Sprite.h"
#include "engine/math/Colour.h"
#include "engine/objects/SceneObject.h"
#include "model/bases/ArkMapMovement.h"
#include "ui/lists/ItemView.h"

/// An ark on its way over the map, with its owner's name.
class ArkMovementView : public ItemView<Ref<ArkMapMovement>> {
 public:
  Bindable<bool> IsLocalPlayer;
  Bindable<int> UpgradeLevel;
  Bindable<ArkStates> State;
  Bindable<::Colour> Colour;  ///< of that, a little lighter
  Bindable<std::string> PlayerName, AllianceName;
  Bindable<bool> IsInAlliance, ShowConqueror;
  BindableAsset<Sprite> MemberLevelIcon;  ///< the owner's role in his alliance

  void Refresh() override;
  /// The player's own ark, or the profile of its owner.
  void ShowInfoDialog();

 protected:
  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  void SetupNameplate();
  void ShowPicture();

  Handle<SceneObject> picture_;
  int shownLevel_ = 0;
};
