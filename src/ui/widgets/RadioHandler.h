#pragma once

#include "ui/widgets/ToggleHandler.h"

/// Toggles of which one is on: the tabs of a page, the entries of a list.
class RadioHandler : public ToggleHandler {
 public:
  int defaultSelection = 0;  ///< on when the group first shows

  /// Turns that one on and the others off. None is on where there is no such toggle.
  void SetOn(int index);
  void SetOff(int index);

 protected:
  // Those who override these call them.
  void OnEnable() override;
  void OnToggle(const UiToggle& toggle, bool on) override;
  /// To the one that was chosen last.
  void ResetToggles() override;

 private:
  /// Without reacting to what the toggles say of it.
  void Quietly(const std::function<void()>& change);

  bool isRefreshing_ = false;
  int currentIndex_ = -1;
};

/// One whose toggles lead to parts of a page: each has a Handler, a ButtonHandler with a SubPage.
template <class Handler>
class ButtonRadioHandler : public RadioHandler {
 public:
  using Page = decltype(Handler::SubPage);

  /// Nothing changes where no toggle leads to it.
  void SetSubPage(Page page) {
    for (std::size_t i = 0; i < toggleList.size(); ++i) {
      const Handle<Toggle>& toggle = toggleList[i].toggleObject;
      const Handle<Handler> handler = toggle ? toggle->Object().template Get<Handler>() : nullptr;
      if (handler && handler->SubPage == page) return SetOn(static_cast<int>(i));
    }
  }
};
