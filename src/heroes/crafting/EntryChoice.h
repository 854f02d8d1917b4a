#pragma once

#include "engine/objects/Bindable.h"
#include "model/player/ResourceInventoryInfo.h"
#include "ui/pages/GuiPageContent.h"

class ResourceInventoryView;

/// Has lists of what the player owns, from which he takes one entry at a time: an EntryChoice on
/// each row.
class EntryChoicePage : public GuiPageContent {
 public:
  using Entry = Ref<ResourceInventoryInfo>;

  Bindable<Entry> CurrentObject;  ///< the one that is marked in its list

  virtual void SetCurrentObject(const Entry& entry) = 0;
};

/// On a row, beside its ResourceInventoryView: the player can take what it shows.
class EntryChoice : public Component {
 public:
  Bindable<bool> IsChosen;

  /// For the row's button.
  void Choose();

  /// Every push of the inventory brings new entries for the same things.
  static bool IsSame(const EntryChoicePage::Entry& a, const EntryChoicePage::Entry& b);

 protected:
  void OnEnable() override;

 private:
  void Refresh();

  Handle<EntryChoicePage> page_;
  Handle<ResourceInventoryView> view_;
};
