#pragma once

#include <string>
#include <string_view>

namespace ResourceUtils {

/// Lets go of the assets that nobody uses any more.
void FreeUpMemory();

/// The platform in messages to the servers: "android".
std::string GetPlatformIdentifier();

struct PathAndName {
  std::string_view path, name;
};
/// "Chat/Rooms/Join" is "Join" in "Chat/Rooms"; "Join" and "/Join" have no path.
PathAndName SplitPathAndName(std::string_view fullPath);

}  // namespace ResourceUtils
