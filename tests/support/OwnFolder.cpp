// Gives every test process a folder of its own for testing::TempDir(), since CTest runs many at
// once.
#include <cstdlib>
#include <filesystem>
#include <string>

namespace {

struct OwnFolder {
  OwnFolder() {
    if (std::getenv("TEST_TMPDIR")) return;  // a death test's second process shares the first's
    std::string path = std::filesystem::temp_directory_path() / "veshmoor-test-XXXXXX";
    if (!mkdtemp(path.data())) std::abort();
    folder = path;
    setenv("TEST_TMPDIR", (path + "/").c_str(), 1);
  }
  ~OwnFolder() {
    std::error_code ignored;
    if (!folder.empty()) std::filesystem::remove_all(folder, ignored);
  }
  std::filesystem::path folder;
} ownFolder;

}  // namespace
