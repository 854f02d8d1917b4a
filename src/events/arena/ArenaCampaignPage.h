#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "model/arena/ArenaCampaign.h"
#include "ui/pages/GuiPageContent.h"

class ServerContent;

/// s_menu_arena_main: the campaigns of the arena. Each leads to its contests.
class ArenaCampaignPage : public GuiPageContent {
 public:
  Handle<ServerContent> content;
  Bindable<std::vector<Ref<ArenaCampaign>>> Campaigns;

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
};
