#pragma once

#include "model/entities/Entity.h"
#include "ui/pages/GuiPageContent.h"

/// A page for what is done in one building of the city, which it follows through the server's
/// updates. It is opened with BuildingParameters.
class BuildingPage : public GuiPageContent {
 public:
  Bindable<Ref<Entity>> Building;

 protected:
  /// The building may be missing.
  virtual void Refresh() {}
  /// While it is shown, for what is a matter of time.
  virtual double SecondsBetweenRefreshes() const { return 1; }

  void OnShow(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters&) override { refreshing_.Stop(); }
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
  void OnEnable() override;

 private:
  TaskHandle refreshing_;
};
