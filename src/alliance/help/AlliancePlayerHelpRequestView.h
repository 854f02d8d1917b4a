#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

class EntityUpgrade;
enum class EntityCategories : std::int32_t;

/// What the player upgrades first of one category, and how far his alliance has helped with it.
class AlliancePlayerHelpRequestView : public Component {
 public:
  EntityCategories category{};  // the scene sets it

  Bindable<Ref<EntityUpgrade>> Upgrade;  // for an EntityUpgradeView
  Bindable<bool> SuggestBeginTask;       // nothing is under way
  Bindable<bool> IsRequested;            // the alliance knows of it
  Bindable<int> ContributorCount, ContributorTotal;

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};
