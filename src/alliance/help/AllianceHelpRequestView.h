#pragma once

#include "engine/language/DateTime.h"
#include "ui/lists/DynamicListView.h"

namespace Server {
struct AllianceHelpRequest;
}

/// A member of the player's alliance wants help with an upgrade, which its texts name.
class AllianceHelpRequestView : public ItemView<Ref<const Server::AllianceHelpRequest>> {
 public:
  Bindable<std::string> PlayerId, PlayerName;
  Bindable<int> TaskLevel;  // to which the upgrade leads
  Bindable<int> ContributorCount, ContributorTotal;
  Bindable<float> Progress;
  Bindable<DateTime> EndTime;

  void Refresh() override;
  void Contribute();
};
