#pragma once

#include "ui/pages/GuiPageContent.h"

/// The page of the city. Whoever opens it may name the slot that the player wants to see.
class CityPage : public GuiPageContent {
 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};
