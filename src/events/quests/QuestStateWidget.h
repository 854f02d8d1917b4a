#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

/// For a button that leads to the quests: what waits for the player there.
class QuestStateWidget : public Component {
 public:
  Bindable<int> QuestsToClaimCount;
  Bindable<int> UnseenQuestCount;

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};
