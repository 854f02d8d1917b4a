#pragma once

#include "ui/pages/GuiPageContent.h"

class AllianceRequestView;

/// Somebody who wants to come into the player's alliance, in full. It closes with the answer.
class AllianceRequestDetailsDialog : public GuiPageContent {
 public:
  Handle<AllianceRequestView> request;

 protected:
  void OnEnable() override;
  /// With an AllianceRequest.
  void OnShow(const GuiPageParameters& parameters) override;
};
