// Whether the game's data has all that the code names.
#include <gmock/gmock.h>

#include "core/EnumUtils.h"
#include "definitions/AllianceDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/platform/Files.h"
#include "enums/AllianceMemberLevels.h"
#include "enums/AlliancePermissions.h"
#include "enums/GlobalSettings.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "support/ContentFolder.h"
#include "support/GameTest.h"

namespace {

using Names = std::vector<std::string>;
using testing::IsEmpty;

// Finds the word as a whole identifier, so "Resources::Wood" is not found in
// "Resources::WoodBonus". After a hit inside a longer name the search goes on one character later,
// since a true match may still follow. A colon ends a word, so a qualified name also matches by
// its last part.
bool HasWord(const std::string& text, const std::string& word) {
  auto goesOn = [&](std::size_t at) {
    return at < text.size() &&
           (std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == '_');
  };
  for (std::size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1)) {
    if ((at == 0 || !goesOn(at - 1)) && !goesOn(at + word.size())) return true;
  }
  return false;
}

class ContentDefinitionsTest : public GameTest {
 protected:
  // Reads the whole source tree into memory for each test. A file that cannot be read ends the
  // test here, because a gap would hide names from the search.
  ContentDefinitionsTest() {
    const std::filesystem::path source = ContentFolder() / "../src";
    for (const auto& entry : std::filesystem::recursive_directory_iterator(source)) {
      if (entry.is_regular_file()) files.push_back(Files::Read(entry.path()).value());
    }
  }

  /// What the code names, as "Resources::Wood", and the table lacks.
  template <class Member, class Definition>
  Names Missing(const std::string& enumeration,
                const DictionaryWithDefault<Member, Ref<Definition>>& table) const {
    Names missing;
    // Members that the code does not name may lack a record, so a gap in the data is reported just
    // where some code would run into it.
    for (Member member : EnumUtils::GetValues<Member>()) {
      const std::string name = enumeration + "::" + EnumName(member);
      const bool isNamed =
          std::ranges::any_of(files, [&](const std::string& file) { return HasWord(file, name); });
      if (isNamed && !table.ContainsKey(member)) missing.push_back(name);
    }
    return missing;
  }

  std::vector<std::string> files;
};

TEST_F(ContentDefinitionsTest, HasEverySettingThatTheCodeReads) {
  std::string readers;  // some name the members without their enumeration
  for (const std::string& file : files) {
    // Files with "using enum" name settings without the enumeration. Any file that mentions it is
    // therefore searched for bare names, and an equal word of another meaning counts as a read
    // too.
    if (HasWord(file, "GlobalSettings")) readers += file;
  }
  // Guards against a search that finds nothing, in which case the check below would pass without
  // having checked anything.
  ASSERT_TRUE(HasWord(readers, "ChunkSize"));
  Names missing;
  for (GlobalSettings setting : EnumUtils::GetValues<GlobalSettings>()) {
    // A setting sent with an empty text counts as missing.
    const bool isThere = !GameDefinitions::GlobalSettingAsString(setting).empty();
    if (!isThere && HasWord(readers, EnumName(setting))) missing.push_back(EnumName(setting));
  }
  EXPECT_THAT(missing, IsEmpty());
}

// The exceptions are matched exactly, so this also fails when one of them gets a record or is no
// longer named in the code.
TEST_F(ContentDefinitionsTest, HasWhatTheCodeNames) {
  using testing::UnorderedElementsAre;
  // These stand for no resource.
  EXPECT_THAT(Missing("Resources", GameDefinitions::Resources),
              UnorderedElementsAre("Resources::Nothing", "Resources::Cooldown",
                                   "Resources::InstantComplete"));
  EXPECT_THAT(Missing("ResourceClasses", GameDefinitions::ResourceClasses), IsEmpty());
  EXPECT_THAT(Missing("AlliancePermissions", GameDefinitions::AlliancePermissions), IsEmpty());
  // Who asks to join has no role yet.
  EXPECT_THAT(
      Missing("AllianceMemberLevels", GameDefinitions::AllianceMemberLevels),
      UnorderedElementsAre("AllianceMemberLevels::Request", "AllianceMemberLevels::Viewer"));
}

}  // namespace
