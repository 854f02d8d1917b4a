#pragma once

#include "core/DictionaryWithNew.h"
#include "engine/assets/Sprite.h"
#include "model/player/Player.h"
#include "net/NetworkItemView.h"
#include "ui/lists/DynamicListView.h"

/// All that players see of one of them, or of themselves. It follows the record: of somebody who is
/// not known yet it shows nothing until the server has told of him.
class PlayerView : public NetworkItemView<ItemView<Ref<Player>>> {
 public:
  // Who he is.
  Bindable<std::string> PlayerId, PlayerName, OriginalPlayerName;
  Bindable<bool> HasChosenName, IsShamed;  ///< shamed: he bears a name that another one gave him
  Bindable<DateTime> ShameEndTime;
  Bindable<bool> IsLocalPlayer, IsInactive;
  Bindable<std::string> Bio;  ///< or why there is none
  Bindable<bool> HasBio, BioLoaded;
  Bindable<Languages> PlayerLanguage;

  // His hero and city.
  Bindable<Ref<::HeroInfo>> HeroInfo;
  Bindable<int> HeroLevel, Power, HordeLevelCompleted;
  Bindable<Ref<::VipState>> VipState;
  Bindable<bool> IsVip;
  Bindable<int> VipLevel;
  BindableAsset<Sprite> VipIcon;
  Bindable<Ref<::CraftingState>> CraftingState;
  Bindable<Vector2> CityLocation;
  Bindable<bool> HasCityInReach;  ///< on the part of the map that is open to the local player
  Bindable<bool> IsShielded, IsEntrenched, IsUnderNewPlayerProtection;
  BindableAsset<Sprite> ShieldIcon;  ///< of the item that protects him
  Bindable<bool> HasPassedAdvancedPlayerThreshold;
  Bindable<float> ManaConversionRate;

  // His alliance, and who holds him.
  Bindable<Ref<AllianceData>> Alliance;
  Bindable<std::string> AllianceId;
  Bindable<AllianceMemberLevels> AllianceMemberLevel;
  Bindable<bool> IsAllianceLord, IsInLocalPlayerAlliance, CanInviteToMyAlliance, CanDonateTo;
  Bindable<Ref<::Subjugator>> Subjugator;
  Bindable<bool> IsSubjugated;

  /// Which of his deeds the server has told.
  DictionaryWithNew<::Stats, Bindable<bool>> IsTold;

  // What he has, as far as it is shown to somebody in his place.
  using Stock = Ref<ResourceInventoryInfo>;
  Bindable<std::vector<Stock>> Resources;

  // What the scene sets.
  bool requestStats = false;  ///< asks for figures that are old
  bool shouldRequestBio = false;

  /// Asks for him if he is not known.
  void SetPlayer(const std::string& playerId);
  void Refresh() override;
  void RefreshResources();

  /// The id of the picture of his VIP level; 0 without one.
  static std::int32_t GetVipIcon(const Player& player);

  // What buttons do.
  void ViewPlayerProfile();
  void ViewSubjugatorProfile();
  void ViewReportsOfPlayer();
  void ShowPowerBreakdown();
  /// On the map, unless he has stopped playing.
  void MoveToCity();

 protected:
  void OnEnable() override;

 private:
  void Clear();
  void ShowPerson(const Player& player);
  void ShowBio(Player& player);
  void ShowHero(const Player& player);
  void ShowAlliance(const Player& player);
  void ShowStats(Player& player);
  bool IsListed(::Resources type) const;

  std::string askedForBioOf_;
};
