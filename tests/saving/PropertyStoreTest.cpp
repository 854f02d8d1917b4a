/*
 * Checks that saved properties survive restarts, damaged files, failing handlers, a full disk and
 * a killed process. Features take part through save handlers, which add their values to a list,
 * and load handlers, which read them from it. Most tests save, then call LoadAnew, which restarts
 * the engine, points the store at the folder again, and reports what a handler is given. The last
 * test runs separate processes, so that a kill can hit in the middle of a save.
 */
#include "saving/PropertyStore.h"

#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include "engine/language/CRCUtils.h"
#include "engine/platform/Files.h"
#include "enums/MonsterSortTypes.h"
#include "support/EngineTest.h"

namespace {

class PropertyStoreTest : public EngineTest {
 protected:
  PropertyStoreTest() { Folders::persistentData = folder; }

  /// What a new start of the program finds.
  std::string LoadAnew(const std::filesystem::path& data = {}) {
    // The order counts: the folder is set again after each Restart, and before Load looks for the
    // file. The result is "new" if no usable file was found, and "none" if the file lacks the key.
    Restart();
    Folders::persistentData = folder / data;
    PropertyStore::AddLoadHandler({kNoOwner, [this](const PropertyList& list, bool isNewFile) {
                                     found = isNewFile ? "new" : list.AsString("key", "none");
                                   }});
    PropertyStore::Load();
    return found;
  }

  void Write(std::string_view file, std::string_view text) { Files::Write(folder / file, text); }

  std::string found;
};

TEST_F(PropertyStoreTest, ValuesComeBackAsTheyWere) {
  PropertyList list;
  list.AddProperty("Int", 56);
  list.AddProperty("Long", 999999999999999999);
  list.AddProperty("Float", 2.3f);
  list.AddProperty("Bool", true);
  list.AddProperty("Sort", MonsterSortTypes::Level);
  list.AddProperty("Text", "two\r\nlines");
  list.AddProperty("", "nameless");
  // Names are matched without regard to case.
  EXPECT_EQ(list.AsInt("INT", 0), 56);
  EXPECT_EQ(list.AsString("int"), "56");
  EXPECT_EQ(list.AsLong("Long", 0), 999999999999999999);
  EXPECT_EQ(list.AsFloat("Float", 0), 2.3f);
  EXPECT_EQ(list.AsString("Bool"), "True");
  EXPECT_TRUE(list.AsBool("Bool", false));
  // Each value takes one line in the file, so both characters of the line break turn into blanks.
  EXPECT_EQ(list.AsString("Text"), "two  lines");
  EXPECT_EQ(list.AsString("Sort"), "Level");
  EXPECT_EQ(list.AsEnum("Sort", MonsterSortTypes::Rarity), MonsterSortTypes::Level);
  EXPECT_EQ(list.AsEnum("Text", MonsterSortTypes::Rarity), MonsterSortTypes::Rarity);
  // A property without a name is not kept.
  EXPECT_FALSE(list.PropertyValid(""));

  EXPECT_EQ(list.AsInt("none", 7), 7);
  // Text that is no number gives the fallback, just like a name that is absent.
  EXPECT_EQ(list.AsInt("Text", 7), 7);
  EXPECT_TRUE(list.RemoveProperty("TEXT"));
  EXPECT_FALSE(list.RemoveProperty("Text"));
}

TEST_F(PropertyStoreTest, TheFileKeepsItsFormat) {
  PropertyStore::Save();
  EXPECT_EQ(Files::Read(folder / "save"), "2\n0\n0\n0\n");
  PropertyStore::AddSaveHandler({kNoOwner, [](PropertyList& list) {
                                   list.AddProperty("Save Property Int", 56);
                                   // Saving from within a save handler must neither recurse
                                   // without end nor write the property twice.
                                   PropertyStore::Save();
                                 }});
  PropertyStore::Save();
  // The third line counts the entries. Each entry then takes two lines: a checksum of the name in
  // lower case, and the value.
  EXPECT_EQ(Files::Read(folder / "save"), "2\n0\n1\n3305663019\n2538986379\n56\n");
  EXPECT_EQ(Files::Read(folder / "save-backup"), Files::Read(folder / "save"));
}

TEST_F(PropertyStoreTest, DamagedFilesGiveWayToTheBackup) {
  const std::string key = ToText(CRCUtils::Generate("key", CRCUtils::Case::Lower));
  auto file = [&](std::string_view head, std::string_view value) {
    return Format("{0}\n{1}\n{2}\n", head, key, value);
  };
  std::string backup = file("2\n0\n1\n0", "backup");
  struct Case {
    std::string primary, backup, found;
  };
  // Windows line ends, a byte order mark and surplus lines behind the last entry are accepted.
  // Another version, a first entry that has no numeric key, or a count that does not fit, such as
  // 2 with one entry, -1 or 2147483647, leads to the backup. Only when both files are useless does
  // the program start as new.
  for (const Case& c : std::vector<Case>{
           {file("2\n0\n1\n0", "edited"), backup, "edited"},
           {"\uFEFF2\r\n0\r\n1\r\n0\r\n" + key + "\r\nwindows", backup, "windows"},
           {file("2\n0\n1\n0", "more") + "lines\nbehind", backup, "more"},
           {"", backup, "backup"},
           {file("3\n0\n1\n0", "version"), backup, "backup"},
           {file("2\n1\n1\n0", "client"), backup, "backup"},
           {file("2\n0\n2\n0", "short"), backup, "backup"},
           {file("2\n0\n-1\n0", "negative"), backup, "backup"},
           {file("2\n0\n2147483647\n0", "huge"), backup, "backup"},
           {"2\n0\n1\n0\nkey\nvalue", backup, "backup"},
           {"nonsense", "nonsense", "new"},
       }) {
    Write("save", c.primary);
    Write("save-backup", c.backup);
    EXPECT_EQ(LoadAnew(), c.found) << c.primary;
    EXPECT_FALSE(logged.empty()) << c.primary;
    // Cleared so that each case has to log something itself.
    logged.clear();
  }
}

TEST_F(PropertyStoreTest, FeaturesThatComeLateGetWhatIsLoaded) {
  EXPECT_EQ(LoadAnew(), "new");
  std::vector<std::string> heard;
  PropertyStore::AddSaveHandler(
      {kNoOwner, [](PropertyList& list) { list.AddProperty("key", "value"); }});
  // The handler is called at once because loading is already done, and hears "-": the list lacks
  // the key, but this is no longer announced as a new file. Load and Reset below bring the other
  // two calls.
  PropertyStore::AddLoadHandler({kNoOwner, [&](const PropertyList& list, bool isNewFile) {
                                   heard.push_back(list.AsString("key", isNewFile ? "new" : "-"));
                                 }});
  PropertyStore::Save();
  PropertyStore::Load();
  PropertyStore::Reset();
  EXPECT_THAT(heard, testing::ElementsAre("-", "value", "new"));
  EXPECT_EQ(LoadAnew(), "value");
  // No save handler is registered since the restart, so the value has to be carried over from what
  // was loaded.
  PropertyStore::Save();
  EXPECT_EQ(LoadAnew(), "value");  // although nobody wrote it again
}

/// A feature with one setting.
struct Feature : Trackable {
  explicit Feature(std::string name) : name(std::move(name)) {
    PropertyStore::AddSaveHandler({this, &Feature::Save});
    // After a load this calls Load at once, so name must be set before the handlers are
    // registered.
    PropertyStore::AddLoadHandler({this, &Feature::Load});
  }
  void Save(PropertyList& list) {
    if (cannotSave) throw std::runtime_error("can't save");
    list.AddProperty(name, value);
  }
  void Load(const PropertyList& list, bool) {
    if (cannotLoad) throw std::runtime_error("can't load");
    value = list.AsString(name, "default");
  }

  std::string name, value;
  bool cannotSave = false, cannotLoad = false;
};

TEST_F(PropertyStoreTest, OneFeaturesErrorCostsNobodysValues) {
  {
    Feature first("first"), broken("broken"), last("last");
    first.value = broken.value = last.value = "old";
    PropertyStore::Save();
    first.value = last.value = "new";
    broken.cannotSave = true;
    PropertyStore::Save();
    // The error is logged once, and the values of the other two are saved all the same.
    EXPECT_EQ(logged.size(), 1u);
  }
  Restart();
  Folders::persistentData = folder;
  Feature first("first"), broken("broken"), last("last");
  // Its value now stays unread, so the next save must not replace the "old" in the file with
  // whatever the feature holds.
  broken.cannotLoad = true;
  PropertyStore::Load();
  EXPECT_EQ(first.value + last.value, "newnew");
  last.value = "newest";
  PropertyStore::Save();

  broken.cannotLoad = false;
  PropertyStore::Load();
  EXPECT_EQ(broken.value, "old");
  EXPECT_EQ(last.value, "newest");
  // Once loading has worked, the feature's own values count again.
  broken.value = "mended";
  PropertyStore::Save();
  PropertyStore::Load();
  EXPECT_EQ(broken.value, "mended");
}

TEST_F(PropertyStoreTest, WhatCannotBeWrittenLeavesTheOldFile) {
  std::string value = "old";
  int told = 0;
  PropertyStore::SavingFailed += {kNoOwner, [&] { ++told; }};
  PropertyStore::AddSaveHandler(
      {kNoOwner, [&](PropertyList& list) { list.AddProperty("key", value); }});
  PropertyStore::Save();

  Folders::persistentData = "/proc/none";  // a folder that takes nothing
  PropertyStore::Save();
  // Both messages come from a single failed save.
  EXPECT_EQ(logged.size(), 2u);
  PropertyStore::Save();
  EXPECT_EQ(told, 1) << "nobody wants to hear it all the time";

  Folders::persistentData = folder;
  // A save that works ends the silence, so the next failure is announced again and told reaches 2.
  PropertyStore::Save();
  logged.clear();
  value = std::string(5000, '.');
  // By default this signal ends the process when a file grows past the limit; ignored, it lets the
  // write fail with an error instead.
  signal(SIGXFSZ, SIG_IGN);
  rlimit unlimited{};
  getrlimit(RLIMIT_FSIZE, &unlimited);
  // Only the soft limit is lowered, because an ordinary process could not raise the hard one
  // again. 5000 characters are sure to exceed 1000 bytes.
  const rlimit full{1000, unlimited.rlim_max};  // as if the disk were full
  setrlimit(RLIMIT_FSIZE, &full);
  PropertyStore::Save();
  // The limit holds for the whole process, so it is lifted before anything else writes.
  setrlimit(RLIMIT_FSIZE, &unlimited);
  EXPECT_EQ(logged.size(), 2u);
  EXPECT_EQ(told, 2);
  EXPECT_EQ(LoadAnew(), "old");
}

/// A process of its own that saves ever higher numbers, and tells each once it is saved.
class Saver {
 public:
  explicit Saver(const std::filesystem::path& folder) {
    int ends[2];
    EXPECT_EQ(pipe(ends), 0);
    process_ = fork();
    // The child stays in Run and never returns into the test.
    if (process_ == 0) Run(folder, ends[1]);
    // The parent must give up its writing end, or Saved would never see the end of the pipe. Doing
    // it here also keeps later children from inheriting it.
    close(ends[1]);
    news_ = ends[0];
  }

  void WaitForFirst() { EXPECT_EQ(read(news_, &saved_, sizeof saved_), ssize_t(sizeof saved_)); }
  void Kill() const { kill(process_, SIGKILL); }
  /// The last number that is known to be saved.
  int Saved() {
    // Call this once, after Kill: the child does not end by itself, and the pipe is closed below.
    waitpid(process_, nullptr, 0);
    // Numbers still in the pipe outlive the child. An int is far below the size up to which pipe
    // writes are atomic, so none arrives in part.
    for (int next; read(news_, &next, sizeof next) == sizeof next;) saved_ = next;
    close(news_);
    return saved_;
  }

 private:
  [[noreturn]] static void Run(const std::filesystem::path& folder, int news) {
    Folders::persistentData = folder;
    int number = 0;
    PropertyStore::AddSaveHandler({kNoOwner, [&](PropertyList& list) {
                                     list.AddProperty("key", ++number);
                                     // A bigger file takes longer to write, which gives the kill
                                     // more chance to hit in the middle.
                                     list.AddProperty("ballast", std::string(20000, '.'));
                                   }});
    while (true) {
      PropertyStore::Save();
      // The number is sent only after Save has returned, so whatever the parent reads was saved
      // before. _exit skips the cleanup that belongs to the parent.
      if (write(news, &number, sizeof number) != sizeof number) _exit(1);
    }
  }

  pid_t process_;
  int news_;
  int saved_ = -1;
};

TEST_F(PropertyStoreTest, SurvivesBeingKilledWhileItSaves) {
  constexpr int kRounds = 30, kAtOnce = 8;
  for (int round = 0; round < kRounds; ++round) {
    // The vector may copy Savers as it grows; that does no harm, since they have no destructor
    // that would close the pipe or end the process.
    std::vector<Saver> savers;
    for (int i = 0; i < kAtOnce; ++i) savers.emplace_back(folder / std::to_string(i));
    // The folders are reused and numbers start at 1 again, so without waiting a file of the
    // previous round might be found.
    for (Saver& saver : savers) saver.WaitForFirst();
    for (Saver& saver : savers) {
      // The delay grows from 0 to 290 microseconds over the rounds, to hit different moments of a
      // save.
      usleep(round * 10);
      saver.Kill();
    }
    for (int i = 0; i < kAtOnce; ++i) {
      int saved = savers[i].Saved();
      std::string loaded = LoadAnew(std::to_string(i));
      // The kill may fall between the end of a save and its report. If 41 was the last number
      // reported, the file may hold 41 or 42, but nothing older and nothing broken.
      ASSERT_TRUE(loaded == std::to_string(saved) || loaded == std::to_string(saved + 1))
          << loaded << " after " << saved;
    }
  }
}

}  // namespace
