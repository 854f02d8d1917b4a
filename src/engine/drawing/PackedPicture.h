#pragma once

#include "engine/drawing/Picture.h"

/// Pictures as the build prepares them for players: their pixels, and the smaller copies that
/// painters show, packed so that reading them takes a fraction of what decoding a drawing does.
/// Each is unpacked when it is first shown in its size.
namespace PackedPicture {

/// With so many halves, each of half the size of the one before.
std::string Pack(const Picture& picture, int halves);

bool IsPacked(std::string_view bytes);
/// Throws a std::runtime_error when they are damaged. The name is the picture's.
Picture Unpack(std::string_view bytes, const std::string& name);

}  // namespace PackedPicture
