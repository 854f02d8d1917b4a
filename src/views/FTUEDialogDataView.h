#pragma once

#include "definitions/TutorialDefinitions.h"
#include "ui/lists/DynamicListView.h"

enum class FTUEDialogData : std::int32_t;

/// One picture of an explanation, with its sentence.
class FTUEDialogDataView : public ItemView<Ref<DialogDataDefinition>> {
 public:
  /// All pictures of one; none where the game has no such explanation.
  static std::vector<Ref<DialogDataDefinition>> PagesOf(FTUEDialogData explanation);

  void Refresh() override;
};
