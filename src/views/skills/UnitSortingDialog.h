#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "model/cards/MonsterSortParams.h"
#include "ui/pages/GuiPageContent.h"

class MonsterSortTypeListView;

/// For s_dialog_units_sorting. What the player confirms is written into the record before the
/// callback gets it.
struct UnitSortingDialogParameters {
  Ref<MonsterSortParams> sortParams;
  Callback<void(const MonsterSortParams&)> sortingCallback;
  bool operator==(const UnitSortingDialogParameters&) const = default;
};

/// Lets the player choose by what monsters are sorted: three keys, no two of them the same.
class UnitSortingDialog : public GuiPageContent {
 public:
  Handle<MonsterSortTypeListView> first, second, third;

  Bindable<bool> SelectionValid;

  void ConfirmSelection();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}

 private:
  void Check();

  UnitSortingDialogParameters parameters_;
};
