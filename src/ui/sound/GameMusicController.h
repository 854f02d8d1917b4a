#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Global.h"
#include "ui/sound/MusicManager.h"

/// Chooses the music: while the player is under attack, that of attacks, else that of the page
/// which has just come to the front. Pages without music of their own change nothing.
class GameMusicController : public MonoSingleton<GameMusicController> {
 public:
  std::vector<MusicTrack> tracks;  ///< the first that fits

  /// Somebody is on his way to attack the player. The room that knows sets it.
  static Global<Bindable<bool>> UnderAttack;

 protected:
  void OnEnable() override;

 private:
  /// For a page that is now in front. A menu page without music of its own gets the default.
  void Refresh(GuiPageIdentifier page, bool isMenu);
  void OnMenuPage(GuiPageIdentifier page) { Refresh(page, true); }
  void OnOverlay(GuiPageIdentifier page) { Refresh(page, false); }
  void OnDialog(GuiPageIdentifier page, GuiPageIdentifier) { Refresh(page, false); }
  void OnPageClosed();
  void OnAttack();

  const MusicTrack* chosen_ = nullptr;
};
