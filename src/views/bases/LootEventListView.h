#pragma once

#include "definitions/ResourceAmount.h"
#include "ui/lists/ListView.h"

class BaseView;
enum class LootEventTypes : std::int32_t;

/// What a base gives for one event, such as its capture.
class LootEventView : public Component {
 public:
  Bindable<std::vector<ResourceAmount>> Rewards;
  Bindable<std::string> HeaderText, DescriptionText;

  void SetLootEventData(LootEventTypes type, const std::vector<ResourceAmount>& rewards);
};

/// All that a base gives, by event.
class LootEventListView : public ListView<LootEventView> {
 public:
  Bindable<std::vector<Handle<LootEventView>>> LootEvents;

  void SetUp(const BaseView& baseView);
};
