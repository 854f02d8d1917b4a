/*
 * Plays effects and music from silent clips that are written for each test, and checks which
 * voices sound, which clip is chosen and how loud it is. Effects go by name through AudioManager
 * to a cue of the AudioBank and from there to a free voice; music has one voice, on which
 * MusicManager fades from track to track. Time passes only in Frames, so the lengths of clips and
 * fades decide how many frames a test runs.
 */
#include <gmock/gmock.h>

#include "engine/content/Assets.h"
#include "engine/widgets/Slider.h"
#include "enums/GuiPageIdentifier.h"
#include "saving/PropertyStore.h"
#include "support/WidgetTest.h"
#include "ui/pages/DialogSystem.h"
#include "ui/sound/AudioBank.h"
#include "ui/sound/AudioManager.h"
#include "ui/sound/GameMusicController.h"
#include "ui/sound/MusicManager.h"

namespace {

class SoundTest : public WidgetTest {
 protected:
  // The effects last 2 s, so the 3 s of Frames(30, 0.1) outlast them. The music lasts 60 s and
  // doesn't end within a test.
  SoundTest() {
    for (const char* name : {"one", "two", "three"}) WriteSilence(name, 2);
    WriteSilence("song", 60);
    WriteSilence("war", 60);
  }

  // Builds a WAV file by hand: mono, 8 bits, 1000 samples a second. A sample is one byte, so the
  // size of the data is the rate times the seconds, 2000 bytes for 2 s.
  void WriteSilence(const std::string& name, int seconds) {
    constexpr std::uint32_t kRate = 1000;
    const std::uint32_t size = kRate * std::uint32_t(seconds);
    std::string wav = "RIFF";
    // WAV stores numbers with the lowest byte first: 1000 in 4 bytes becomes E8 03 00 00.
    auto number = [&](std::uint32_t value, int bytes) {
      for (int i = 0; i < bytes; ++i) wav += char(value >> (8 * i));
    };
    // The size in the header leaves out the 8 bytes up to and including itself. What follows is 36
    // bytes of header, 4 + 8 + 16 + 8, and then the samples.
    number(36 + size, 4);
    wav += "WAVEfmt ";
    for (auto [value, bytes] :
         {std::pair{16u, 4}, {1, 2}, {1, 2}, {kRate, 4}, {kRate, 4}, {1, 2}, {8, 2}}) {
      number(value, bytes);
    }
    wav += "data";
    number(size, 4);
    // Samples of 8 bits are unsigned in a WAV file, so silence is 0x80 in the middle of the range
    // and not 0.
    WriteContent("sounds/" + name + ".wav", wav + std::string(size, '\x80'));
  }

  /// Two voices, and a bank with cues of one and of three clips.
  void ShowManager() {
    // The cue "none" has no clips at all. "fire" starts inactive, because it plays as soon as it
    // is enabled and would take one of the two voices.
    Show(R"(
      {"name": "sounds", "rect": {}, "components": {
         "AudioManager": {"voices": ["voice1", "voice2"], "buttonSound": "hit"},
         "AudioBank": {"audioCues": {"hit": {"clips": ["one"]},
           "step": {"clips": ["one", "two", "three"], "mode": "Iterate"},
           "roar": {"clips": ["one", "two"]}, "none": {}}}}},
      {"name": "fire", "rect": {}, "active": false, "components": {"AudioTriggered":
         {"audioClipName": "hit", "triggerOnEnable": true, "looped": true}}},
      {"name": "ok", "rect": {"left": 0, "top": 0, "width": 50, "height": 50},
       "components": {"Image": {}, "Button": {}, "AudioButtonHandler": {"AudioClipName": "roar"}}},
      {"name": "voice1", "rect": {}, "components": {"AudioSource": {}}},
      {"name": "voice2", "rect": {}, "components": {"AudioSource": {}}})");
  }
  int Playing() {
    return The<AudioSource>("voice1").IsPlaying() + The<AudioSource>("voice2").IsPlaying();
  }
};

TEST_F(SoundTest, SoundsTakeFreeVoices) {
  ShowManager();
  // Both fail, one for want of a cue and the other for want of a clip in its cue.
  EXPECT_FALSE(AudioManager::PlayFX("unknown"));
  EXPECT_FALSE(AudioManager::PlayFX("none"));
  // The name is found whatever its case. The third call finds both voices taken and still returns
  // true, but no more than two can sound.
  for (int played : {1, 2, 2}) {
    EXPECT_TRUE(AudioManager::PlayFX("HIT"));
    EXPECT_EQ(Playing(), played);
  }
  Frames(30, 0.1);
  EXPECT_EQ(Playing(), 0);

  Tap("ok");
  EXPECT_EQ(Playing(), 1) << "a button with a sound of its own";
  Frames(30, 0.1);

  EXPECT_TRUE(AudioManager::PlayFXLooped("step"));
  // In 5 s a clip of 2 s is over more than once, so the loop has gone on by itself and must have
  // kept to one voice.
  Frames(50, 0.1);
  EXPECT_EQ(Playing(), 1);
  AudioManager::StopFX("step");
  EXPECT_EQ(Playing(), 0) << "also where the cue's next clip is another one";

  // The same cue now loops twice, once from code and once from "fire". Hiding "fire" may end its
  // own loop alone, while StopFX goes by the cue's name and ends what is left.
  AudioManager::PlayFXLooped("hit");
  Named("fire").SetActive(true);
  EXPECT_EQ(Playing(), 2);
  Named("fire").SetActive(false);
  EXPECT_EQ(Playing(), 1) << "the other place goes on";
  AudioManager::StopFX("hit");
  EXPECT_EQ(Playing(), 0);

  Named("sounds").Get<AudioBank>()->SetEnabled(false);
  EXPECT_FALSE(AudioManager::PlayFX("hit"));
}

TEST_F(SoundTest, ACueChoosesAmongItsClips) {
  ShowManager();
  auto& cues = The<AudioBank>("sounds").audioCues;
  auto next = [&](const char* cue) { return cues[cue].SelectClipToPlay()->name; };
  EXPECT_THAT((std::vector{next("step"), next("step"), next("step"), next("step")}),
              testing::ElementsAre("one", "two", "three", "one"));
  // This cue names no mode. Its two clips take turns, beginning with the second.
  EXPECT_THAT((std::vector{next("roar"), next("roar"), next("roar")}),
              testing::ElementsAre("two", "one", "two"));
  cues["step"].mode = AudioBank::CueMode::RandomNoRepeats;
  // The vector just sets the number of rounds. Free choice among three clips would get through 30
  // rounds without a repeat about 5 times in a million, so a mode that allows repeats is as good
  // as sure to fail here.
  for (std::string before = next("step"); int i : std::vector<int>(30)) {
    const std::string now = next("step");
    EXPECT_NE(now, before) << i;
    before = now;
  }
}

TEST_F(SoundTest, MonstersSoundLikeThemselves) {
  std::string monsters;
  for (const char* kind : {"Wolf", "Sheep"}) {
    monsters += Format(R"(, {{"name": "{0}", "rect": {{"width": 50, "height": 50}}, "components": {{
        "Image": {{}}, "AudioFX": {{"monsterType": "{0}"}},
        "Button": {{"onClick": [{{"call": "AudioFX.PlayClip", "with": "howl"}}]}}}}}})",
                       kind);
  }
  Show(R"({"name": "sounds", "rect": {}, "components": {
             "AudioManager": {"voices": ["voice1", "voice2"]},
             "AudioBank": {"cueSuffix": "Wolf", "audioCues": {"howl": {"clips": ["one"]}}}}},
          {"name": "voice1", "rect": {}, "components": {"AudioSource": {}}},
          {"name": "voice2", "rect": {}, "components": {"AudioSource": {}}})" +
       monsters);
  // Both monsters lie in the same place, so one is hidden to let the tap reach the other. The bank
  // serves the suffix "Wolf", so the sheep's howl finds no cue and stays silent.
  Named("Wolf").SetActive(false);
  Tap("Sheep");
  EXPECT_EQ(Playing(), 0);
  Named("Wolf").SetActive(true);
  Named("Sheep").SetActive(false);
  Frames(1);
  Tap("Wolf");
  EXPECT_EQ(Playing(), 1);
}

TEST_F(SoundTest, ThePlayersVolumeIsKept) {
  ShowManager();
  Folders::persistentData = folder;
  PropertyStore::Load();
  AudioManager& sounds = *AudioManager::Instance;
  // Volumes above 1 are cut to 1.
  sounds.SetGlobalAudioVolume(1.7f);
  EXPECT_EQ(sounds.GlobalAudioVolume(), 1);
  sounds.SetGlobalAudioVolume(0.5f);
  sounds.SetAudioVolumeMuted(true);
  EXPECT_EQ(The<AudioSource>("voice1").volume, 0);
  PropertyStore::Save();
  // Unmuted in memory only after saving, so that the Load has something to bring back. Muting is
  // kept apart from the volume, which is still 0.5 afterwards.
  sounds.SetAudioVolumeMuted(false);
  PropertyStore::Load();
  EXPECT_TRUE(sounds.AudioVolumeMuted());
  EXPECT_EQ(sounds.UnmutedAudioVolume(), 0.5f);
}

TEST_F(SoundTest, MusicFadesFromOnePieceToTheNext) {
  Show(R"({"name": "music", "rect": {}, "components": {
             "AudioSource": {"loops": true}, "MusicManager": {"musicVoice": "music"}}})");
  MusicManager& music = *MusicManager::Instance;
  const AudioSource& voice = The<AudioSource>("music");
  // A voice that has stopped counts as having no clip, which is how the pause between two tracks
  // is seen.
  auto clip = [&] { return *voice.clip && voice.IsPlaying() ? voice.clip->get()->name : ""; };
  const MusicTrack song{.trackName = "song"}, war{.trackName = "war", .fadeIn = 0.0f};

  // An unknown track must leave nothing behind that would delay the song after it.
  music.PlayMusicTrack({.trackName = "unknown"});
  music.PlayMusicTrack(song);
  EXPECT_EQ(clip(), "song");
  Frames(10, 0.1);
  EXPECT_EQ(voice.volume, 1);

  music.PlayMusicTrack(war);
  Frames(5, 0.1);
  EXPECT_EQ(clip(), "song");
  // After 0.5 s of a fade that takes 1 s the volume is about half. The tolerance is a little more
  // than the 0.1 of a single frame.
  EXPECT_NEAR(voice.volume, 0.5f, 0.11f);
  music.PlayMusicTrack(song);  // it comes back
  Frames(10, 0.1);
  EXPECT_EQ(voice.volume, 1);
  EXPECT_EQ(clip(), "song");

  music.PlayMusicTrack(war);
  // After 1.5 s the song has faded out and the next track hasn't begun. One more second is enough
  // for it to start.
  Frames(15, 0.1);
  EXPECT_EQ(clip(), "") << "a pause";
  Frames(10, 0.1);
  EXPECT_EQ(clip(), "war");
  EXPECT_EQ(voice.volume, 1) << "without a fade it is there at once";

  music.PlayMusicTrack(song);
  Frames(2, 0.1);
  music.CancelFadeAndStartNewTrackNow();
  EXPECT_EQ(clip(), "song");
  EXPECT_EQ(voice.volume, 1);
  // The song had played for at least 1 + 0.5 + 1 = 2.5 s before it gave way, so a position beyond
  // 2 can't come from a fresh start.
  EXPECT_GT(voice.Position(), 2) << "it goes on where it was left";
}

TEST_F(SoundTest, TheMusicTurnsToAttacksAndDialogsAndBack) {
  Show(R"({"name": "music", "rect": {}, "components": {
             "AudioSource": {"loops": true}, "MusicManager": {"musicVoice": "music"},
             "GameMusicController": {"tracks": [
               {"trackName": "song", "musicTags": ["DefaultTrack"]},
               {"trackName": "war", "musicTags": ["UnderAttack"],
                "scenes": ["s_dialog_battle_report"]}]}}})");
  const AudioSource& voice = The<AudioSource>("music");
  EXPECT_EQ(voice.clip->get()->name, "song");
  for (const char* song : {"war", "song"}) {
    // UnderAttack is static and outlives the test. Two rounds turn it on and off again, so the
    // next test finds it as it was.
    GameMusicController::UnderAttack = !GameMusicController::UnderAttack;
    Frames(30, 0.1);
    EXPECT_EQ(voice.clip->get()->name, song);
  }
  // This page is named in the scenes of "war", so opening it calls for that track without an
  // attack, and closing it returns to the default one.
  DialogSystem::OnPagesUpdated(GuiPageIdentifier::s_dialog_battle_report, GuiPageIdentifier::None);
  Frames(30, 0.1);
  EXPECT_EQ(voice.clip->get()->name, "war");
  DialogSystem::OnPageClosed();
  Frames(30, 0.1);
  EXPECT_EQ(voice.clip->get()->name, "song");
}

TEST_F(SoundTest, ThePlayerSetsHowLoudAllIs) {
  Show(R"(
    {"name": "sounds", "rect": {}, "components": {"AudioManager": {}, "AudioSource": {},
       "MusicManager": {"musicVoice": "sounds"}}},
    {"name": "fountain", "rect": {}, "components": {"AudioSource": {"volume": 0.5},
       "SceneSound": {}}},
    {"name": "settings", "rect": {"fill": 0}, "components": {"AudioSettingView": {
       "SFXToggle": "mute", "SFXSlider": "volume", "MusicToggle": "muteMusic",
       "MusicSlider": "musicVolume"}}, "children": [
      {"template": "toggle", "name": "mute", "rect": {"left": 0, "top": 0}},
      {"template": "slider", "name": "volume", "rect": {"left": 0, "top": 100, "width": 200}},
      {"template": "toggle", "name": "muteMusic", "rect": {"left": 500, "top": 0}},
      {"template": "slider", "name": "musicVolume", "rect": {"left": 500, "top": 100}}]})");
  const AudioSource& fountain = The<AudioSource>("fountain");
  EXPECT_EQ(*The<Slider>("volume").value, 1);
  Tap("mute");
  EXPECT_EQ(fountain.volume, 0);
  EXPECT_FALSE(*The<Slider>("volume").interactable);
  Tap("mute");
  // The source's own 0.5 is multiplied by the player's volume: 0.5 * 1 here, 0.5 * 0.5 = 0.25
  // below, and 0 while muted. The own value must survive the muting.
  EXPECT_EQ(fountain.volume, 0.5f);
  The<Slider>("volume").value = 0.5f;
  EXPECT_EQ(fountain.volume, 0.25f);
  Tap("muteMusic");
  EXPECT_EQ(MusicManager::Instance->GlobalMusicVolume(), 0);
  EXPECT_EQ(fountain.volume, 0.25f);
}

}  // namespace
