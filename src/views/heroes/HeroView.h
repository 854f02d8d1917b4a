#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "enums/HeroStates.h"
#include "model/heroes/HeroInfo.h"
#include "ui/lists/DynamicListView.h"

struct HeroAvatarDefinition;

/// A hero, the player's own or another's, and what the player can do to him. It follows the hero's
/// player, so that any record of his will do.
class HeroView : public ItemView<Ref<HeroInfo>> {
 public:
  bool showsLocalHero = false;  ///< the player's own: nobody has to give it his record

  Bindable<int> HeroLevel, NextHeroLevel, XPToNextHeroLevel;
  Bindable<bool> IsMaxHeroLevel;
  Bindable<float> ProgressToNextHeroLevel;  ///< from 0 to 1
  Bindable<HeroStates> HeroState;           ///< captured also while only the captor knows it
  Bindable<bool> IsCaptured;                ///< by anybody
  Bindable<std::string> Fate;               ///< who has captured or sacrificed him
  Bindable<Ref<HeroAvatarDefinition>> HeroAvatar;

  Bindable<int> CaptiveCount;
  Bindable<bool> IsMyConqueror, IsMySubject, IsMyCaptive;

  Bindable<DateTime> LastStateChange, SacrificeTime, ResurrectionTime;
  Bindable<int> CastleLevel, CapturableCastleLevel;
  Bindable<bool> CastleIsAtCapturableLevel, HaveSufficientPrisonCapacityToCapture;
  Bindable<bool> CanCaptureHero, CanSacrificeHero, CanShameHero, CanReleaseHero;
  Bindable<bool> NetworkBusy;  ///< one of these is on its way
  Bindable<ResourceAmount> ResurrectionCost;

  void Refresh() override;

  // Buttons.
  void CaptureHero();
  void SacrificeHero();
  void ReleaseHero();
  void OpenShameDialog();
  void ResurrectHero();
  void RenameHero();
  /// Where the player frees himself, and his hero with him.
  void ShowSubjugationCamp();

 protected:
  void OnEnable() override;

 private:
  void TakePresentRecord();
  void ShowRelations(const HeroInfo& hero);
  void ShowDeeds(const HeroInfo& hero);
  Task FollowTime();
};

/// The texts of what a hero is going through.
class HeroStateView : public ItemView<HeroStates> {
 public:
  void Refresh() override;
};
