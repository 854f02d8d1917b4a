#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class Gift;
class SubPages;

/// The inbox of gifts, so many at a time.
class GiftInboxPage : public GuiPageContent {
 public:
  int giftsPerPage = 20;
  /// The tabs of the page: first what the player has, then the inbox.
  Handle<SubPages> tabs;

  Bindable<int> CurrentPage, PageCount;  // from 1
  Bindable<std::string> Position;        // "2 / 3"
  Bindable<bool> HasPages;               // more than one
  Bindable<std::vector<Ref<Gift>>> CurrentPageGifts;
  Bindable<bool> ExpiredGiftsInInventory;

  /// After the last page comes the first, and the other way round.
  void NextPage();
  void PreviousPage();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
  /// To the tab that he left.
  void OnReturn(const GuiPageParameters&) override { RepopulateContent(); }

 private:
  void RepopulateContent();
};
