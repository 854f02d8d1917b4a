#pragma once

#include "model/store/StoreBundleDefinition.h"
#include "ui/pages/GuiPageContent.h"
#include "views/rewards/CardDraws.h"

class ServerContent;
namespace Server {
struct CardBundleChances;
}

/// Tells how likely each card of a pack is, for every quantity in which it is drawn.
/// CardDrawAllDialogParameters open it.
class CardDrawAllDialog : public GuiPageContent {
 public:
  Handle<ServerContent> content;
  Handle<DynamicListView<CardDrawTierView>> listView;

  Bindable<std::string> BundleName;
  Bindable<std::vector<Ref<::CardDrawTier>>> CardTierChances;
  Bindable<Ref<::CardDrawTier>> CardDrawTier;  ///< the chosen one

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;

 private:
  void CheckBundleState();
  void OnCardBundleChancesReceived(const Server::CardBundleChances& chances);
  void ShowChosen();

  GuiPageParameters parameters_;
};
