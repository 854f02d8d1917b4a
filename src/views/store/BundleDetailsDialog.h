#pragma once

#include "engine/objects/Bindable.h"
#include "model/store/StoreBundleDefinition.h"
#include "ui/pages/GuiPageContent.h"

class CardPageView;
class StoreBundleView;

/// Shows a pack of cards in full: what may be in it, and the quantities in which it is sold. The
/// player can step to the other packs on sale. BundleDetailsParameters opens it; all else on the
/// page is bound to its bundle view.
class BundleDetailsDialog : public GuiPageContent {
 public:
  Handle<StoreBundleView> bundleView;
  Handle<CardPageView> cardPageView;

  Bindable<bool> HasNeighbours;
  Bindable<std::vector<Ref<StoreBundlePremiumTier>>> Tiers;

  void NextBundle() { Step(1); }
  void PrevBundle() { Step(-1); }

  /// A premium pack is sold in all its quantities, but for gold only until it cools down. Of other
  /// packs there are those for gold or at a discount, a single card, and the largest quantity that
  /// the player can pay for otherwise.
  static std::vector<Ref<StoreBundlePremiumTier>> TiersOf(const StoreBundleDefinition& pack);

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override { OnShow(parameters); }
  void OnHide(const GuiPageParameters&) override { StopAllTasks(); }

 private:
  void Show(const Ref<StoreBundleDefinition>& pack);
  void Step(int by);
  Task FollowTime();
  /// Closes the page when its pack has changed under the player's hands.
  void Check();
  void FindNeighbours();

  GuiPageParameters parameters_;
  std::vector<Ref<StoreBundleDefinition>> packs_;  // on sale
  int shown_ = 0;                                  // its place among them
  bool coolsDown_ = false;
};

/// Explains premium packs by the one that BundleHelpDialogParameters name.
class BundleHelpDialog : public GuiPageContent {
 public:
  Handle<StoreBundleView> bundleView;

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
};
