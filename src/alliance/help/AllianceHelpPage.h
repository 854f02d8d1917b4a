#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

namespace Server {
struct AllianceHelpRequest;
}

/// With which upgrades the player can help other members of his alliance. Who has looked at it
/// knows what there is: the badge goes.
class AllianceHelpPage : public GuiPageContent {
 public:
  Bindable<std::vector<Ref<const Server::AllianceHelpRequest>>> Requests;  // the first of them
  Bindable<int> RequestCount;
  Bindable<bool> CanHelpAll;

  void OnHelpAllButtonPressed();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters&) override;

 private:
  void Refresh();
};
