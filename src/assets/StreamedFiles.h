#pragma once

namespace Server {
struct FileInfo;
}

/// The files that the asset list names beside the bundles. The application brings them along, and a
/// copy of each lies in the player's own folder.
class StreamedFiles {
 public:
  /// It has been copied before, in this version.
  static void Register(const Server::FileInfo& file);
  /// Does nothing for a registered one. False when the file is missing, or can't be copied.
  static bool Copy(const Server::FileInfo& file);
};
