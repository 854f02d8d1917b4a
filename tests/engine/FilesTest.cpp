#include "engine/platform/Files.h"

#include "engine/objects/Members.h"
#include "engine/objects/NativeClass.h"
#include "engine/platform/Preferences.h"
#include "support/EngineTest.h"

namespace {

class FilesTest : public EngineTest {
 protected:
  FilesTest() { Folders::persistentData = folder; }
};

TEST_F(FilesTest, AFailedWriteLeavesTheOldFile) {
  // The length is given because the text would otherwise end at the zero byte.
  std::string bytes("one\0two", 7);
  EXPECT_TRUE(Files::Write(folder / "new" / "file", bytes));
  EXPECT_EQ(Files::Read(folder / "new" / "file"), bytes);
  std::filesystem::create_directories(folder / "new" / "file.new");  // in the way of the fresh copy
  EXPECT_FALSE(Files::Write(folder / "new" / "file", "three"));
  EXPECT_EQ(Files::Read(folder / "new" / "file"), bytes);
  EXPECT_EQ(Files::Read(folder / "none"), std::nullopt);
  // A folder reads as missing, not as an error.
  EXPECT_EQ(Files::Read(folder), std::nullopt);
}

TEST_F(FilesTest, PreferencesSurviveTheProcessAndADamagedFileIsSetAside) {
  Preferences::Set("name", "Ærin \"x\"");
  Frames(1);
  ResetProcess();
  // Set again after each reset, so that the new process looks into the same folder.
  Folders::persistentData = folder;
  EXPECT_EQ(Preferences::Get("name"), "Ærin \"x\"");
  ResetProcess();
  Folders::persistentData = folder;
  Files::Write(folder / "preferences.json", "{\"name\": [");
  // An unreadable file counts as empty. The next save must not destroy it, so its text is found
  // under another name below.
  EXPECT_FALSE(Preferences::Has("name"));
  Preferences::Set("other", "1");
  Frames(1);
  EXPECT_EQ(Files::Read(folder / "preferences.json.damaged"), "{\"name\": [");
}

class Plugin : public Component {
 public:
  std::string heard;
  void OnTold(std::string text) { heard += text; }
};
// Makes the method reachable by its name, which Send needs.
MEMBERS(Plugin, OnTold)

TEST_F(FilesTest, NativeCallsAndMessagesGoByName) {
  NativeClass store("com.example.Store");
  EXPECT_THROW(store.Call("Start"), NativeError);
  NativeBridge::Provide("com.example.Store", [](const std::string& method, const auto& arguments) {
    NativeBridge::Send("plugin", "OnTold", method);
    return NativeValue(int(arguments.size()));
  });
  auto& plugin = SceneObject::New("plugin").Add<Plugin>();
  EXPECT_EQ(store.Call<int>("Buy", std::string("id"), 1, true), 3);
  // The provider answers with an int, so asking for a bool fails, but only after the call: its
  // message is the second "Buy".
  EXPECT_THROW(store.Call<bool>("Buy"), NativeError);
  EXPECT_EQ(plugin.heard, "");
  Frames(1);
  EXPECT_EQ(plugin.heard, "BuyBuy");
}

}  // namespace
