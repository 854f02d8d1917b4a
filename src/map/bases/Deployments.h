#pragma once

#include "assets/BindableAsset.h"
#include "engine/assets/Sprite.h"
#include "engine/language/DateTime.h"
#include "model/bases/Base.h"
#include "model/squads/Squad.h"
#include "ui/lists/DynamicListView.h"

/// One of the player's squads or arks on its way.
struct Deployment {
  // One of them.
  Ref<::Squad> Squad;
  Ref<Base> Ark;
  bool operator==(const Deployment&) const = default;

  /// The last moment of all without a task.
  DateTime EndTime() const;
  /// Who arrives first comes first.
  int CompareTo(const Deployment* other) const;
};

class DeploymentView : public ItemView<Ref<const Deployment>> {
 public:
  Bindable<std::string> Name, Status;
  BindableAsset<Sprite> Icon;
  Bindable<bool> IsUnderWay;                               ///< and not in training
  Bindable<bool> IsAttacking, IsReinforcing, IsReturning;  ///< one of them, or none
  Bindable<DateTime> StartTime, EndTime;

  void Refresh() override;
  /// Shows it on the map, with what the player can do about it.
  void View();

 protected:
  void OnUpdate() override;
};

/// All squads and arks of the player that are away from home. The list stands over the map.
class DeploymentListView : public DynamicListView<DeploymentView> {
 public:
  Bindable<int> Count;

 protected:
  void OnEnable() override;

 private:
  void ShowAll();
};
