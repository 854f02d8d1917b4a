#pragma once

#include "ui/pages/actions/ButtonHandler.h"
#include "ui/sound/AudioManager.h"

/// Another sound for a button, or for a toggle that is turned on.
class AudioButtonHandler : public ButtonHandler {
 public:
  std::string AudioClipName;
  void OnClick() override { AudioManager::PlayFX(AudioClipName); }
};
