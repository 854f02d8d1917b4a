#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class LocalPlayerStateView;
class PlayerView;
class SubPages;
class Vassal;

/// The profile of somebody, by PlayerPageParameters; without them the player's own.
class PlayerPage : public GuiPageContent {
 public:
  enum class PlayerPageTypes { Details, Vassals, Statistics, Manage, Gold };

  Handle<SubPages> tabs;  ///< in that order
  Handle<PlayerView> playerView;
  Handle<LocalPlayerStateView> localPlayerView;

  Bindable<std::vector<Ref<Vassal>>> Vassals;  ///< his own, and those of his alliance

  // What buttons do.
  void BookmarkPlayer();
  void StartChat();
  void InviteToMyAlliance();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }

 private:
  void ShowProfile(const std::string& playerId);
  void AskForGold();
  void RefreshVassals();
};
