/*
 * Reads and writes whole files and reports failure by its answers. Write and Append share
 * Descriptor, which owns one open file and closes it, and MakeFolder, whose failure shows when the
 * file can't be opened.
 */
#include "engine/platform/Files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>
#include <sstream>

namespace {

class Descriptor {
 public:
  Descriptor(const std::filesystem::path& file, int flags)
      : number_(open(file.c_str(), flags | O_CLOEXEC, 0600)) {}
  Descriptor(const Descriptor&) = delete;
  ~Descriptor() {
    if (number_ >= 0) close(number_);
  }

  bool Write(std::string_view bytes) const {
    // The system may take only a part, or be interrupted by a signal; the rest goes round again.
    while (number_ >= 0 && !bytes.empty()) {
      ssize_t written = write(number_, bytes.data(), bytes.size());
      if (written < 0 && errno == EINTR) continue;
      if (written <= 0) return false;
      bytes.remove_prefix(std::size_t(written));
    }
    return number_ >= 0;
  }
  bool Sync() const { return fsync(number_) == 0; }

 private:
  int number_;
};

void MakeFolder(const std::filesystem::path& file) {
  std::error_code ignored;
  if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path(), ignored);
}

}  // namespace

std::optional<std::string> Files::Read(const std::filesystem::path& file) {
  std::error_code error;
  if (!std::filesystem::is_regular_file(file, error)) return {};
  std::ifstream in(file, std::ios::binary);
  std::ostringstream bytes;
  // Copying an empty buffer sets the stream's fail bit, so `peek` looks first and an empty file
  // reads as an empty text.
  if (!in || (in.peek() != EOF && !(bytes << in.rdbuf()))) return {};
  return std::move(bytes).str();
}

bool Files::Write(const std::filesystem::path& file, std::string_view bytes) {
  MakeFolder(file);
  std::filesystem::path fresh = file;
  // In the same folder, since a rename can't cross file systems.
  fresh += ".new";
  {
    Descriptor out(fresh, O_WRONLY | O_CREAT | O_TRUNC);
    // Synced before the rename, or a power cut could leave the file's name with missing bytes.
    if (!out.Write(bytes) || !out.Sync()) {
      // The removal may change errno, which the caller reads.
      int reason = errno;
      std::error_code ignored;
      std::filesystem::remove(fresh, ignored);
      errno = reason;
      return false;
    }
  }
  std::error_code error;
  std::filesystem::rename(fresh, file, error);
  return !error;
}

bool Files::Append(const std::filesystem::path& file, std::string_view bytes) {
  MakeFolder(file);
  return Descriptor(file, O_WRONLY | O_CREAT | O_APPEND).Write(bytes);
}
