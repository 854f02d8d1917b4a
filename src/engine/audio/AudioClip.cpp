/*
 * Registers the loader for sounds, which has the audio device decode them into samples. A file
 * that can't be decoded ends in a ContentError, as with other content, instead of the decoder's
 * plain runtime error.
 */
#include "engine/audio/AudioClip.h"

#include "engine/audio/AudioDevice.h"
#include "engine/content/Assets.h"
#include "engine/content/ContentValue.h"

static const Assets::Kind kClips(typeid(AudioClip), "sounds", {".ogg", ".wav"},
                                 [](const ContentBytes& file) {
                                   try {
                                     return std::make_unique<AudioClip>(
                                         AudioDevice::Decode(file.bytes, file.path));
                                   } catch (const std::runtime_error& error) {
                                     throw ContentError(error.what());
                                   }
                                 });
