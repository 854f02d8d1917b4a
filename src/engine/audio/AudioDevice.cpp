/*
 * Opens the sound device through SDL_mixer and lets a VoiceMixer fill its stream. Play and Decode
 * both open it on first use, so no order of calls is needed between them. SDL_mixer serves for the
 * device and for decoding, while the playing voices are mixed by VoiceMixer in the music hook.
 */
#include "engine/audio/AudioDevice.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <cstdlib>
#include <filesystem>

#include "engine/language/UncheckedMemory.h"
#include "engine/values/Global.h"

namespace {

class Device {
 public:
  ~Device() {
    if (!mixer_) return;
    // The hook goes first, since the device's thread would otherwise still call Fill with a mixer
    // that is freed right after this.
    Mix_HookMusic(nullptr, nullptr);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  VoiceMixer& Open() {
    if (mixer_) return *mixer_;
    mixer_ = std::make_unique<VoiceMixer>();
    if (!HasDevice() || !OpenDriver()) {
      // SDL's dummy driver takes the samples and plays them to nobody, so voices still run on and
      // end. The hint is reset afterwards, so it holds for this one opening.
      SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
      OpenDriver();
      SDL_ResetHint(SDL_HINT_AUDIODRIVER);
    }
    Mix_HookMusic(&Fill, mixer_.get());
    return *mixer_;
  }

 private:
  /// Drivers fill the terminal with complaints where there is none.
  static bool HasDevice() {
    const char* runtime = std::getenv("XDG_RUNTIME_DIR");
    return std::filesystem::exists("/dev/snd") || std::getenv("PULSE_SERVER") ||
           (runtime && std::filesystem::exists(std::filesystem::path(runtime) / "pulse"));
  }

  static bool OpenDriver() {
    const UncheckedMemory unchecked;
    constexpr int kBlock = 1024;  // samples at a time: a delay of 23 ms
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    if (Mix_OpenAudioDevice(VoiceMixer::kRate, AUDIO_F32SYS, 2, kBlock, nullptr, 0) == 0)
      return true;
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
  }

  static void Fill(void* mixer, Uint8* stream, int bytes) {
    static_cast<VoiceMixer*>(mixer)->Mix(
        {reinterpret_cast<float*>(stream), std::size_t(bytes) / sizeof(float)});
  }

  std::unique_ptr<VoiceMixer> mixer_;
};
Global<Device> device;

}  // namespace

void AudioDevice::Play(std::shared_ptr<VoiceMixer::Voice> voice) {
  device.Open().Start(std::move(voice));
}

std::shared_ptr<const VoiceMixer::Samples> AudioDevice::Decode(std::string_view bytes,
                                                               const std::string& name) {
  // SDL_mixer converts a sound to the format of the open device while loading it, so the device
  // has to be open by now. That is what makes the chunk's bytes floats, left and right in turns,
  // at the mixer's rate.
  device.Open();
  Mix_Chunk* chunk = Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1);
  if (!chunk) throw std::runtime_error(name + ": " + Mix_GetError());
  auto* first = reinterpret_cast<const float*>(chunk->abuf);
  // `alen` counts bytes. The samples are copied, so the chunk can be freed.
  auto samples = std::make_shared<VoiceMixer::Samples>(first, first + chunk->alen / sizeof(float));
  Mix_FreeChunk(chunk);
  return samples;
}
