#pragma once

#include "enums/Strings.h"
#include "ui/lists/EnumTypesListView.h"
#include "ui/pages/GuiPageContent.h"

struct SortFilterDialogParameters {
  using Answer = Callback<void(std::optional<int>)>;

  Strings Title, SubTitle;
  Handle<ItemViewBase> entry;
  ValuePicker& (*addPicker)(SceneObject& container, const Handle<ItemViewBase>& entry);
  Answer OnConfirmPressed;

  bool operator==(const SortFilterDialogParameters&) const = default;
};

/// Lets the player pick a value to sort or filter by.
///
///   SortFilterDialog::Ask<RaceListView>(Strings::AUCTION_RACE, Strings::NONE, raceEntry,
///                                       {this, &AuctionPage::FilterByRace});
class SortFilterDialog : public GuiPageContent {
 public:
  using Parameters = SortFilterDialogParameters;

  /// `List` is an EnumTypesListView, and `entry` the template of its views. The answer gets the
  /// value's number, or nothing for the entry that stands for no value.
  template <class List>
  static void Ask(Strings title, Strings subTitle, Handle<ItemViewBase> entry,
                  Parameters::Answer answer) {
    Show({title, subTitle, std::move(entry), &AddPicker<List>, std::move(answer)});
  }

  Handle<SceneObject> container;  ///< of the entries, in a scroll view
  Bindable<std::string> Title, SubTitle;

  void OnConfirm();

 protected:
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override {}
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  template <class List>
  static ValuePicker& AddPicker(SceneObject& container, const Handle<ItemViewBase>& entry) {
    List& list = container.Add<List>();
    list.ViewPrefab = entry;
    list.ShowAll();
    return list;
  }
  static void Show(Parameters parameters);
  void RemovePicker();

  Handle<ValuePicker> picker_;
  Parameters::Answer answer_;
};
