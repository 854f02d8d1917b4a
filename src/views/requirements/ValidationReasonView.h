#pragma once

#include "protocol/Shared.h"
#include "ui/lists/DynamicListView.h"

/// A rule that the server has checked, and whether it is kept: for a place to teleport to, for
/// example.
class ValidationReasonView : public ItemView<Server::ValidationReason> {
 public:
  Bindable<std::string> Text;
  Bindable<bool> Valid;

  void Refresh() override;
};

class ValidationReasonListView : public DynamicListView<ValidationReasonView> {};
