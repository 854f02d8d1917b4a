#pragma once

#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "ui/pages/actions/ButtonHandler.h"

class Toggle;
enum class GuiPageIdentifier : std::int32_t;

/// On a pop-up's button that does what the pop-up is about: the server hears that the player used
/// it. Closes the dialog.
class InterstitialInteraction : public ButtonHandler {
 public:
  static Global<Event<>> _onInterstitialInteraction;

  GuiPageIdentifier dialogToClose{};  ///< where others of its kind wait, they go instead

  void OnClick() override;
};

/// On a pop-up's "don't show this again".
class InterstitialResurface : public Component {
 public:
  /// Whether it may come back.
  static Global<Event<bool>> _onToggleResurface;

  Handle<Toggle> toggle;

 protected:
  void OnEnable() override;
};
