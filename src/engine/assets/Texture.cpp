/*
 * Registers the loader that decodes picture files into textures, and passes on decoding failures
 * as content errors.
 */
#include "engine/assets/Texture.h"

#include "engine/content/Assets.h"
#include "engine/content/ContentValue.h"

static const Assets::Kind kTextures(
    typeid(Texture), "pictures", {".pixels", ".svg", ".png", ".jpg"}, [](const ContentBytes& file) {
      try {
        return std::make_unique<Texture>(Picture::Decode(file.bytes, file.path));
      } catch (const std::runtime_error& error) {
        throw ContentError(error.what());
      }
    });
