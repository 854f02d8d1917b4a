/*
 * Tests how sources play clips, what the listener hears of a place, and how voices are mixed. The
 * source tests run without a sound device, so frames move the playing position on; their clips are
 * WAV files made in memory, of 2 and 0.5 seconds. The mixer tests feed samples in directly and
 * compare the mixed numbers.
 */
#include "engine/audio/AudioSource.h"

#include <cstdlib>

#include "engine/audio/AudioListener.h"
#include "engine/content/Assets.h"
#include "engine/objects/SceneObject.h"
#include "support/EngineTest.h"

namespace {

/// On a machine without a sound device.
class AudioSourceTest : public EngineTest {
 protected:
  AudioSourceTest() {
    // SDL has no driver of this name, so it can't open a device. This has to be set before the
    // first sound is used.
    setenv("SDL_AUDIODRIVER", "missing", 1);
    WriteContent("sounds/long.wav", Tone(2));
    WriteContent("sounds/short.wav", Tone(0.5f));
    longer = Assets::Find<AudioClip>("long");
    shorter = Assets::Find<AudioClip>("short");
    source = &SceneObject::New("speaker").Add<AudioSource>();
  }

  /// A file of 16-bit sound on one channel.
  static std::string Tone(float seconds) {
    constexpr int kRate = 8000;
    // Two bytes for each sample, as the sound is 16-bit on one channel.
    std::string samples(std::size_t(seconds * kRate) * 2, '\x10');
    auto number = [](std::uint32_t value, int bytes) {
      // Takes the bytes as they lie in memory, which gives the order that WAV needs on
      // little-endian machines.
      return std::string(reinterpret_cast<const char*>(&value), std::size_t(bytes));
    };
    // The size in the RIFF header counts what follows it: 4 bytes for WAVE, 24 for the format
    // chunk and 8 for the data header make 36, plus the samples.
    return "RIFF" + number(std::uint32_t(samples.size()) + 36, 4) + "WAVEfmt " + number(16, 4) +
           number(1, 2) + number(1, 2) + number(kRate, 4) + number(kRate * 2, 4) + number(2, 2) +
           number(16, 2) + "data" + number(std::uint32_t(samples.size()), 4) + samples;
  }

  Handle<AudioClip> longer, shorter;
  AudioSource* source;
};

TEST_F(AudioSourceTest, ItPlaysForAsLongAsTheClipLasts) {
  EXPECT_NEAR(longer->Length(), 2, 0.001f);
  source->Play();
  EXPECT_FALSE(source->IsPlaying()) << "there is no clip";
  source->clip = longer;
  source->SetPosition(0.5f);
  source->Play();
  Frames(2, 0.5);
  EXPECT_TRUE(source->IsPlaying());
  // The start of 0.5 set before Play is kept, and two frames of 0.5 seconds lead to 1.5. Another
  // 0.6 passes the end at 2, which stops the source and resets its position.
  EXPECT_FLOAT_EQ(source->Position(), 1.5f);
  Frames(1, 0.6);
  EXPECT_FALSE(source->IsPlaying());
  EXPECT_EQ(source->Position(), 0);
  source->loops = true;
  EXPECT_FALSE(source->IsPlaying()) << "it was over";

  source->Play();
  Frames(1, 5);
  EXPECT_TRUE(source->IsPlaying());
  // Five seconds in a loop of 2 are two rounds and 1 second.
  EXPECT_NEAR(source->Position(), 1, 0.01f);
  source->loops = false;
  EXPECT_NEAR(source->Position(), 1, 0.01f) << "it plays on to the end";
  Frames(1, 1.1);
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioSourceTest, PositionsOutsideTheClipAreItsBeginning) {
  source->clip = longer;
  source->Play();
  Frames(1, 1);
  for (float position : {-1.f, 2.5f, std::nanf("")}) {
    // Moves away from the beginning first, so that a 0 afterwards comes from the position being
    // tested and not from an earlier one.
    source->SetPosition(1);
    source->SetPosition(position);
    EXPECT_EQ(source->Position(), 0);
    EXPECT_TRUE(source->IsPlaying());
  }
}

TEST_F(AudioSourceTest, OtherSoundsPlayOnceBesideTheClip) {
  source->clip = longer;
  source->PlayOnce(shorter, 0.5f);
  // The extra sound counts as playing, but leaves the source's clip and position alone. It lasts
  // 0.5 seconds, so a frame of 0.6 ends it.
  EXPECT_TRUE(source->IsPlaying());
  EXPECT_EQ(*source->clip, longer);
  EXPECT_EQ(source->Position(), 0);
  Frames(1, 0.6);
  EXPECT_FALSE(source->IsPlaying());
  source->PlayOnce(nullptr);
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioSourceTest, WhatEndsASound) {
  std::pair<const char*, std::function<void()>> cases[] = {
      {"Stop", [&] { source->Stop(); }},
      {"another clip", [&] { source->clip = shorter; }},
      {"none", [&] { source->clip = nullptr; }},
      {"disabled", [&] { source->SetEnabled(false); }},
      {"inactive", [&] { source->Object().SetActive(false); }},
  };
  for (const auto& [name, end] : cases) {
    // The last two cases switch the source or its object off, so both are switched on again for
    // the next.
    source->Object().SetActive(true);
    source->SetEnabled(true);
    source->clip = longer;
    source->Play();
    ASSERT_TRUE(source->IsPlaying()) << name;
    end();
    EXPECT_FALSE(source->IsPlaying()) << name;
  }
  source->Play();
  EXPECT_FALSE(source->IsPlaying()) << "it is inactive";
}

TEST_F(AudioSourceTest, TheListenerHearsFromWhereASoundComes) {
  EXPECT_EQ(AudioListener::Hear({100, 0, 0}, 10), (Vector2{1, 1})) << "nobody listens";
  SceneObject& ears = SceneObject::New("ears");
  ears.Add<AudioListener>();
  ears.GetTransform().SetPosition({5, 0, 0});
  // Loudness falls evenly with distance: 5 of 10 leaves a half for each ear. At 16 the sound is 11
  // away and can't be heard.
  EXPECT_EQ(AudioListener::Hear({5, 0, 5}, 10), (Vector2{0.5f, 0.5f}));
  EXPECT_EQ(AudioListener::Hear({16, 0, 0}, 10), (Vector2{0, 0}));
  EXPECT_EQ(AudioListener::Hear({10, 0, 0}, 10).x, 0) << "it is on the right";
  // After half a turn the same sound is on the left, so now the right ear, y, hears nothing.
  ears.GetTransform().SetRotation(Quaternion::Euler({0, 180, 0}));
  EXPECT_NEAR(AudioListener::Hear({10, 0, 0}, 10).y, 0, 0.001f);
}

/// What the player hears.
struct VoiceMixerTest : testing::Test {
  VoiceMixer mixer;
  std::shared_ptr<VoiceMixer::Voice> Start(VoiceMixer::Samples samples) {
    auto voice = std::make_shared<VoiceMixer::Voice>();
    voice->samples = std::make_shared<VoiceMixer::Samples>(std::move(samples));
    mixer.Start(voice);
    return voice;
  }
  std::vector<float> Hear(std::size_t samples) {
    std::vector<float> heard(samples);
    mixer.Mix(heard);
    return heard;
  }
};

TEST_F(VoiceMixerTest, VoicesAddUpLoopAndEnd) {
  auto round = Start({1, 10, 2, 20});
  round->loops = true;
  Start({100, 0, 200, 0});
  // Samples alternate between left and right. The first four are sums; then the second voice is
  // over and the looping one begins again with 1 and 10.
  EXPECT_EQ(Hear(6), (std::vector<float>{101, 10, 202, 20, 1, 10}));
  round->loops = false;
  EXPECT_EQ(Hear(6), (std::vector<float>{2, 20, 0, 0, 0, 0}));
  EXPECT_EQ(round.use_count(), 1) << "what has ended is let go";
}

TEST_F(VoiceMixerTest, LoudnessChangesWithoutJumps) {
  // Round brackets make this 100 samples of 1; braces would make two samples, 100 and 1.
  auto voice = Start(VoiceMixer::Samples(100, 1));
  voice->left = 0.5f;
  // The change is spread over the mixed block: four pairs bring the left side from 1 to 0.5 in
  // steps of 0.125. A stopped voice fades to 0 in the same way over the next block.
  EXPECT_EQ(Hear(8), (std::vector<float>{0.875f, 1, 0.75f, 1, 0.625f, 1, 0.5f, 1}));
  voice->stopped = true;
  EXPECT_EQ(Hear(4), (std::vector<float>{0.25f, 0.5f, 0, 0}));
  EXPECT_EQ(Hear(2), (std::vector<float>{0, 0}));
}

}  // namespace
