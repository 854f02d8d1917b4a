#pragma once

#include "ui/pages/GuiPageContent.h"

/// Where the player sees his VIP level and raises it: what a new one brings shows at once.
class VipPage : public GuiPageContent {
 protected:
  void OnEnable() override;
};
