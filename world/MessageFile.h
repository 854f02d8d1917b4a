#pragma once

#include <filesystem>

#include "engine/values/TypeName.h"
#include "protocol/Body.h"

namespace detail {
/// The body of a message whose type is called "Server::Player" in the code.
std::string ReadMessageFile(const std::filesystem::path& file, const std::string& type,
                            int player = 1);
}  // namespace detail

/// Reads any message or record of the schema from a JSON file that has its fields by their names.
/// Comments are allowed. A member of an enumeration stands there by its name, an asset by its own:
///
///   { "type": "Wood", "image": [{ "type": "Icon", "crc": "resource_Wood" }] }
///
/// The game has members that the client's lists don't name: "#Forest".
///
/// Who plays is "1" there, and has an id of his own where others have played before him.
///
/// The files of a folder of the same name add to it: their lists continue those of the file.
///
/// Throws a ContentError that names the file and the place of a mistake.
template <class Message>
Message ReadMessageFile(const std::filesystem::path& file) {
  return ReadBody<Message>(detail::ReadMessageFile(file, TypeName(typeid(Message))));
}
