/*
 * Gives each test a folder of its own and resets the process state around it. The constructor
 * empties the folder and calls Restart(), which points the engine's folders for saved and cached
 * data there and starts keeping the log. WriteContent() makes the same folder the content folder
 * too.
 */
#include "support/EngineTest.h"

#include "engine/objects/BaseHook.h"

namespace {

/// Makes a folder of its own out of a link to one, with links to what that holds.
void OwnFolder(const std::filesystem::path& path) {
  if (!std::filesystem::is_symlink(path)) {
    std::filesystem::create_directory(path);
    return;
  }
  // The target has to be read first, because remove() deletes the link and with it the only trace
  // of where it led.
  std::filesystem::path linked = std::filesystem::read_symlink(path);
  std::filesystem::remove(path);
  std::filesystem::create_directory(path);
  for (const auto& entry : std::filesystem::directory_iterator(linked)) {
    std::filesystem::create_symlink(entry.path(), path / entry.path().filename());
  }
}

}  // namespace

EngineTest::EngineTest() {
  // Tests run beside each other, also those of several checkouts.
  const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
  // The path of the running program differs between checkouts, so its hash keeps equal test names
  // apart.
  std::size_t program =
      std::filesystem::hash_value(std::filesystem::read_symlink("/proc/self/exe"));
  folder = std::filesystem::path(testing::TempDir()) /
           (std::string(test.test_suite_name()) + test.name() + std::to_string(program));
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  BaseHook::watching = true;
  Restart();
}

EngineTest::~EngineTest() {
  ResetProcess();
  std::filesystem::remove_all(folder);
}

void EngineTest::Restart() {
  ResetProcess();
  Folders::persistentData = Folders::temporaryCache = folder;
  Log::Written += {kNoOwner, [this](const LogLine& line) { logged.push_back(line.text); }};
}

void EngineTest::Frames(int count, double seconds) {
  for (int i = 0; i < count; ++i) FrameLoop::Step(seconds);
}

void EngineTest::WriteContent(const std::filesystem::path& file, std::string_view text) {
  Folders::content = folder;
  std::filesystem::path parent = folder;
  // For "scenes/page.json" only "scenes" is visited, and a link there becomes a real folder.
  for (const auto& part : file.parent_path()) OwnFolder(parent /= part);
  // Opening a link for writing would overwrite the file behind it, so the link goes first.
  std::filesystem::remove(folder / file);
  std::ofstream(folder / file) << text;
}

std::string EngineTest::Load(const std::string& scene) {
  auto change = Scenes::Load(scene);
  Frames(1);
  EXPECT_TRUE(change->done);
  return change->error;
}
