#pragma once

#include "core/MonoSingleton.h"

/// Gives the device's back key to what is in front: it closes the dialog, else goes back to the
/// last menu page, else asks whether to leave the game. While touches are blocked, so is the key.
/// What a widget has used it for, an open list for example, comes before that.
class AndroidBackManager : public MonoSingleton<AndroidBackManager> {
 protected:
  void OnLateUpdate() override;
};
