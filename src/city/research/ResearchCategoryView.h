#pragma once

#include "definitions/EntityDefinitions.h"
#include "ui/lists/DynamicListView.h"

/// A field of research, which opens as a tree: whether the player can begin there, and how far he
/// is.
class ResearchCategoryView : public ItemView<Ref<ResearchCategoryDefinition>> {
 public:
  /// Always this one, for a view outside of lists.
  ResearchCategories category{};

  Bindable<ResearchCategories> Category;
  Bindable<bool> HeroResearch;
  Bindable<bool> ResearchAvailablePrerequisitesMet;
  Bindable<std::vector<Prerequisite>> MainPrerequisite;  // the first, if there is any
  Bindable<bool> IsMaxedOut;
  Bindable<int> AssignedPoints;  // of the hero's

  void Refresh() override;
  void OpenResearchTree();

 protected:
  void OnEnable() override;

 private:
  int GetAssignedPoints() const;
};
