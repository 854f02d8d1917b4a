#pragma once

#include <map>
#include <string>

/// Prepares the pictures among the files of one bundle, by their paths, so that the client has none
/// to decode while it shows frames. Small ones are put into sheets of that name, out of which
/// settings cut the sprites; what code and materials use as textures still finds the files
/// themselves. Larger drawings are packed each for itself. Paintings stay as they are: unpacked
/// they would take ten times the room.
void PackPictures(std::map<std::string, std::string>& files, const std::string& sheets);
