#pragma once

#include "engine/assets/Sprite.h"
#include "ui/lists/DynamicListView.h"

class Player;
struct HeroInfo;

/// A player of whom only the id is at hand: his name, portrait and place, for rows and chips. One
/// that the client does not know yet is asked for, and shows as soon as he is there.
class DeferredPlayerView : public ItemView<std::string> {
 public:
  Bindable<Ref<::Player>> Player;
  Bindable<bool> Loading;  ///< he isn't known yet
  Bindable<std::string> Name;
  Bindable<Ref<::HeroInfo>> HeroInfo;
  BindableAsset<Sprite> Portrait;  ///< of his hero
  BindableAsset<Sprite> VipIcon;
  Bindable<bool> HasRole;
  Bindable<std::string> Role;  ///< in his alliance; empty without one
  Bindable<std::string> AllianceName;
  Bindable<bool> HasMaster;
  Bindable<std::string> MasterName;  ///< who holds him
  Bindable<bool> IsOnline, IsLocalPlayer;

  void Refresh() override;
  void ViewPlayerProfile();

 protected:
  void OnEnable() override;
};
