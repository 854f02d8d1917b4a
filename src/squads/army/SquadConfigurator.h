#pragma once

#include "squads/army/SquadPlace.h"
#include "ui/lists/DynamicListView.h"

class ScrollRectSnap;
class SquadView;
enum class SquadGridTypes : std::int32_t;

/// A squad's place on the army page: its squad, whose slots take cards, or what opens the place.
/// The small ones by which the player chooses a squad are such views, too.
class SquadConfigurator : public ItemView<Ref<SquadPlace>> {
 public:
  Handle<SquadView> squadView;

  Handle<ScrollRectSnap> squadList;  ///< where the page shows it

  Bindable<int> Number;     ///< in its base, from 1
  Bindable<bool> IsFocus;   ///< the player edits this one
  Bindable<bool> IsLocked;  ///< there is no squad yet
  Bindable<int> LockedLevel;
  Bindable<bool> BaseIsArk;

  void Refresh() override;

  // For buttons.
  void Choose();  ///< the page shows it
  /// Of a locked place: to the building that opens it.
  void OnSelection();
  void SetName();

 protected:
  void OnEnable() override;

 private:
  void Take(const SceneObject& dropped, SquadGridTypes slot);
};

class SquadConfiguratorList : public DynamicListView<SquadConfigurator> {
 public:
  /// Of cards that are dragged out of a squad.
  Handle<SceneObject> dragArea, dragAreaRoot;
  float timeToBeginDrag = 0.25f;     ///< seconds; whoever moves along the list earlier scrolls
  Handle<ScrollRectSnap> squadList;  ///< that its views lead to

 protected:
  void ViewAdded(SquadConfigurator& view) override;
  void ProcessView(SquadConfigurator& view, int index) override { view.Number = index + 1; }
};
