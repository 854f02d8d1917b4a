#pragma once

#include "definitions/EntityDefinitions.h"
#include "ui/lists/DynamicListView.h"

class Entity;
enum class Languages : std::int32_t;
enum class ResourceClasses : std::int32_t;

/// What lists the requirements of an upgrade tells of which entity: whoever goes from there to buy
/// something comes back to it.
class RequirementOwner {
 public:
  virtual ~RequirementOwner() = default;
  virtual Ref<Entity> UpgradedEntity() const = 0;
};

/// Something that is needed: how much of it there is, and the way to it. It counts anew while it is
/// shown, and what it says of an entity is that of the level that is needed.
class RequirementView : public ItemView<Prerequisite> {
 public:
  Bindable<PrerequisiteTypes> PrerequisiteType;
  Bindable<Resources> Resource;
  Bindable<Entities> Entity;
  Bindable<int> Target, Current, SingularCost;
  Bindable<int> CurrentLevel, Level;  // the highest that the player has, and the one that is needed
  Bindable<std::string> Needed;       // "8,200 / 12,400", "Level 5", "Must go"
  Bindable<bool> RequirementMet, IsResourceRequirement, IsMonsterNest, HideLabel;
  Bindable<::ResourceClasses> ResourceClass;
  Bindable<bool> CanGotoRequirement;
  Bindable<bool> Purchasable;  // what is missing

  void Refresh() override;
  /// For the button that leads there.
  void GoToRequirement();

  /// An entity that must go has gone, or as many are there as are needed.
  static bool IsMet(const Prerequisite& requirement);

 protected:
  void OnDisable() override;
  void OnItemChanged() override;

 private:
  void ShowCampaign();
  void ShowOther();
  void ShowEntity();
  void ShowResource(Resources type);
  void ShowNeeded();
  void FillIcon();
  Task RefreshAfterSeconds(double seconds);

  Ref<EntityDefinition> shownEntity_;  // whose texts and pictures these are
  int shownLevel_ = 0;
  Languages shownLanguage_{};
  TaskHandle next_;
};

class RequirementListView : public DynamicListView<RequirementView> {
 public:
  bool filterOutMetRequirements = false;  ///< looks when the list is filled

 protected:
  bool IncludeItem(const Prerequisite& requirement) override;
};
