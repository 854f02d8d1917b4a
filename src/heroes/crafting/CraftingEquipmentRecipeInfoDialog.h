#pragma once

#include "definitions/ResourceAmount.h"
#include "heroes/crafting/EntryChoice.h"

class Equipment;
namespace Server {
struct SnapshotEquipmentResult;
}

/// Shows a plan or a piece of equipment, and lets the player step to its neighbours. After a second
/// he has seen it.
class CraftingEquipmentRecipeInfoDialog : public GuiPageContent {
 public:
  using Entry = EntryChoicePage::Entry;

  Bindable<Entry> Item;                 ///< none for what somebody shared
  Bindable<Ref<Equipment>> ShownPiece;  ///< of a plan, what it would make
  Bindable<bool> IsRecipe;
  Bindable<std::vector<ResourceAmount>> RequiredMaterials;  ///< of a plan
  Bindable<std::string> MaterialLevel;                      ///< "3+": that these have at least
  Bindable<bool> CanPage;
  Bindable<bool> CanBookmark;

  // For buttons.
  void NextItem() { Step(1); }
  void PrevItem() { Step(-1); }
  /// Makes a copy of the piece that can be shown to others.
  void BookmarkEquipment();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override { OnShow(parameters); }
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  void Step(int by);
  void Show(const Entry& entry, const Ref<Equipment>& piece);
  Task MarkAsSeen();
  void SnapshotEquipmentCompleted(const Server::SnapshotEquipmentResult& result);
  void PromptAddBookmark(const Equipment& piece, const std::string& snapshotId);

  GuiPageParameters parameters_;
  int index_ = 0;
  TaskHandle marking_;
  Ref<Equipment> toShare_;
};
