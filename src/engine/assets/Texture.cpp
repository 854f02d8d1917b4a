#include "engine/assets/Texture.h"

#include "engine/assets/Assets.h"
#include "engine/content/ContentValue.h"

static const Assets::Kind kTextures(typeid(Texture), "pictures", {".svg", ".png", ".jpg"},
                                    [](const std::filesystem::path& file) {
                                      try {
                                        return std::make_unique<Texture>(Picture::Load(file));
                                      } catch (const std::runtime_error& error) {
                                        throw ContentError(error.what());
                                      }
                                    });
