#pragma once

#include "engine/objects/Component.h"
#include "ui/lists/GridFit.h"

/// Base of all lists.
class ListBehaviour : public Component {
 public:
  GridFit gridFit;

  virtual int GetItemCount() const = 0;
  /// Those who override it call it first.
  virtual void Refresh();

 protected:
  void OnCreate() override;
};
