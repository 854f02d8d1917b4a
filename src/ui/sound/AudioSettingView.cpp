/*
 * Connects two pairs of toggle and slider with AudioManager and MusicManager, which hold the
 * settings. On enabling, the widgets are filled from the managers, and from then on the handlers
 * pass each change straight back, so no copy of a volume is kept here. Muting locks the slider of
 * its pair but leaves its value alone.
 */
#include "engine/objects/Members.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "ui/sound/AudioManager.h"
#include "ui/sound/MusicManager.h"

namespace {

/// How loud the player wants sounds and music. The toggles are on for silence.
class AudioSettingView : public Component {
 public:
  Handle<Toggle> SFXToggle, MusicToggle;
  Handle<Slider> SFXSlider, MusicSlider;
  Handle<AudioSource> SFXAudio;  ///< lets the player hear what he sets

 protected:
  void OnEnable() override {
    const AudioManager& sounds = *AudioManager::Instance;
    MusicManager& music = *MusicManager::Instance;
    // The unmuted volumes are passed, so that music muted at 0.6 still shows 0.6 and not 0.
    // Filling comes before listening, lest these values be taken for changes by the player.
    Show(SFXToggle, SFXSlider, sounds.AudioVolumeMuted(), sounds.UnmutedAudioVolume());
    Show(MusicToggle, MusicSlider, music.MusicVolumeMuted(), music.UnmutedMusicVolume());
    Listen(SFXToggle->onValueChanged, &AudioSettingView::ToggleSFXMute);
    Listen(SFXSlider->onValueChanged, &AudioSettingView::ChangeSFXVolume);
    Listen(MusicToggle->onValueChanged, &AudioSettingView::ToggleMusicMute);
    Listen(MusicSlider->onValueChanged, &AudioSettingView::ChangeMusicVolume);
    // During a fade or the pause between tracks, the slider's effect could not be judged by ear.
    music.CancelFadeAndStartNewTrackNow();
  }

 private:
  static void Show(const Handle<Toggle>& toggle, const Handle<Slider>& slider, bool muted,
                   float volume) {
    toggle->on = muted;
    slider->value = volume;
    slider->interactable = !muted;
  }

  void ToggleSFXMute(bool muted) {
    AudioManager::Instance->SetAudioVolumeMuted(muted);
    SFXSlider->interactable = !muted;
    if (!muted && SFXAudio && !SFXAudio->IsPlaying()) SFXAudio->Play();
  }
  // A sample at position 0.3 plays on, one at 0.8 starts again.
  void ChangeSFXVolume(float volume) {
    AudioManager::Instance->SetGlobalAudioVolume(volume);
    if (!SFXAudio) return;
    // While the slider moves, it sounds again and again.
    if (!SFXAudio->IsPlaying() || SFXAudio->Position() > 0.75f) SFXAudio->Play();
  }
  void ToggleMusicMute(bool muted) {
    MusicManager::Instance->SetMusicVolumeMuted(muted);
    MusicSlider->interactable = !muted;
  }
  void ChangeMusicVolume(float volume) { MusicManager::Instance->SetGlobalMusicVolume(volume); }
};
MEMBERS(AudioSettingView, SFXToggle, MusicToggle, SFXSlider, MusicSlider, SFXAudio)

}  // namespace
