/*
 * Turns page and attack events into calls of MusicManager::PlayMusicTrack. The handlers end in
 * Refresh, which searches the tracks in order and notes a match in chosen_. OnPageClosed watches
 * whether chosen_ changes to decide how far down the open pages it must look.
 */
#include "ui/sound/GameMusicController.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"

MEMBERS(GameMusicController, tracks)
MEMBERS(MusicTrack, trackName, scenes, musicTags, fadeIn, timeBetweenTracks, fadeOut,
        alwaysPlayFromStart)
ENUM_MEMBERS(MusicTags, DefaultTrack, UnderAttack)

Global<Bindable<bool>> GameMusicController::UnderAttack;

void GameMusicController::OnEnable() {
  Listen(MenuSystem::OnPageChanged, &GameMusicController::OnMenuPage);
  Listen(DialogSystem::OnPagesUpdated, &GameMusicController::OnDialog);
  Listen(OverlaySystem::OnOverlayChanged, &GameMusicController::OnOverlay);
  Listen(DialogSystem::OnPageClosed, &GameMusicController::OnPageClosed);
  Listen(OverlaySystem::OnOverlayHidden, &GameMusicController::OnPageClosed);
  Listen(UnderAttack, &GameMusicController::OnAttack);
}

void GameMusicController::OnAttack() { Refresh(MenuSystem::CurrentlyOpenPage(), true); }

void GameMusicController::Refresh(GuiPageIdentifier page, bool isMenu) {
  if (!MusicManager::Instance) return;
  auto first = [this](auto fits) {
    auto found = std::ranges::find_if(tracks, fits);
    return found == tracks.end() ? nullptr : &*found;
  };
  auto tagged = [&](MusicTags tag) {
    return first([&](const MusicTrack& one) { return std::ranges::count(one.musicTags, tag) > 0; });
  };
  // During an attack the page does not matter: whatever opens or closes, the same attack track is
  // picked, and PlayMusicTrack ignores it if it plays already.
  const MusicTrack* track =
      UnderAttack
          ? tagged(MusicTags::UnderAttack)
          : first([&](const MusicTrack& one) { return std::ranges::count(one.scenes, page) > 0; });
  if (track) {
    // This is the address of an element of tracks. The default track below is not noted, so it
    // never counts as a change in OnPageClosed.
    chosen_ = track;
  } else if (isMenu) {
    track = tagged(MusicTags::DefaultTrack);
  }
  if (track) MusicManager::Instance->PlayMusicTrack(*track);
}

/// What lies highest now gets its music, unless that plays already: then the next below.
void GameMusicController::OnPageClosed() {
  const MusicTrack* before = chosen_;
  if (!OverlaySystem::OpenPages().empty()) Refresh(OverlaySystem::OpenPages().back(), false);
  if (chosen_ == before && !DialogSystem::Empty()) {
    Refresh(DialogSystem::CurrentlyOpenPage(), false);
  }
  // The menu page comes last because only it may fall back to the default track.
  if (chosen_ == before) Refresh(MenuSystem::CurrentlyOpenPage(), true);
}
