/*
 * Fits the grid when the list is created, and again on a refresh only if the cell size follows the
 * item count.
 */
#include "ui/lists/ListBehaviour.h"

#include "engine/objects/BaseHook.h"
#include "engine/objects/Members.h"

MEMBERS(ListBehaviour, gridFit, Refresh)

void ListBehaviour::OnCreate() {
  BaseHookRuns<ListBehaviour, "OnCreate">();
  if (!gridFit.IsOn()) return;
  gridFit.Start();
  gridFit.Fit(GetItemCount());
}

void ListBehaviour::Refresh() {
  if (gridFit.IsOn() && gridFit.bestFit) gridFit.Fit(GetItemCount());
}
