#pragma once

#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

class InputField;
class ServerContent;
class SubPages;

/// Where a player without an alliance finds one.
class AllianceMenuInfo : public GuiPageContent {
 public:
  enum class AllianceSubPages { Alliances, Requests };

  Handle<InputField> searchInput;
  Handle<SubPages> tabs;  ///< in the order of AllianceSubPages
  Handle<ServerContent> content;

  Bindable<bool> SearchReady;

  void SearchAlliances();

 protected:
  void OnEnable() override;
  /// BooleanPageParameters tell whether the advert led here.
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters&) override;

 private:
  void OnSearchValueChanged(const std::string& text);
  void OnTabChanged();
  void RefreshTopAlliances();
  void ShowAllianceAdvertIfRequired();

  bool isShown_ = false;
  bool cameFromInterstitial_ = false;
  int numberOfTimesAdvertShown_ = 0;
};
