#pragma once

#include "engine/language/DateTime.h"
#include "ui/lists/DynamicListView.h"

namespace Server {
struct AllianceHelpRequest;
}

/// A member of the player's alliance wants help with an upgrade.
class AllianceHelpRequestView : public ItemView<Ref<const Server::AllianceHelpRequest>> {
 public:
  Bindable<std::string> PlayerId, PlayerName;
  Bindable<std::string> Task;  // what is upgraded to which level, or taken away
  Bindable<int> ContributorCount, ContributorTotal;
  Bindable<float> Progress;
  Bindable<DateTime> EndTime;

  void Refresh() override;
  void Contribute();
};
