/*
 * Checks enum reflection and bit flags. Some enum values are fixed at compile time, because client
 * and server have to agree on them. The other tests turn members into names and back, and use a
 * small enum with a gap and a negative value to show order, filtering and the mapping to bits.
 */
#include "core/EnumUtils.h"

#include <gmock/gmock.h>

#include "core/BitFlags32.h"
#include "enums/ErrorTypes.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Rarities.h"
#include "enums/ResourceEffects.h"
#include "enums/Resources.h"
#include "enums/SquadGridTypes.h"

namespace {

using testing::ElementsAre;

// The server computes the same values.
static_assert(int(Resources::Wood) == -168359098);
static_assert(int(GuiPageIdentifier::s_dialog_confirmation) == 1412695180);
static_assert(int(GuiPageIdentifier::None) == 0);
static_assert(int(ResourceEffects::ResourceEffects) == 0);
static_assert(int(ErrorTypes::MANA_CONVERTER_NOT_FOUND) == 483329166);

// As an unsigned number Wall is 4294967295, which puts it after Desk in the list.
enum class Device { Phone, Tablet, Desk = 33, Wall = -1 };
// Makes the members known to EnumUtils. Without it, as with Unpublished, asking for them throws.
ENUM_MEMBERS(Device, Phone, Tablet, Desk, Wall)

enum class Unpublished { One };

TEST(EnumUtils, ListsMembersByTheirValuesAsUnsignedNumbers) {
  EXPECT_THAT(EnumUtils::GetNames<SquadGridTypes>(),
              ElementsAre("FrontMiddle", "FrontBottom", "BackTop", "BackBottom", "BackMiddle",
                          "FrontTop", "Commander"));
  EXPECT_THAT(EnumUtils::GetValues<Device>(),
              ElementsAre(Device::Phone, Device::Tablet, Device::Desk, Device::Wall));
  EXPECT_EQ(EnumUtils::GetCount<Rarities>(), 4);
  EXPECT_EQ(EnumUtils::GetNamesDictionary<Rarities>().At(Rarities::Rare), "Rare");
  EXPECT_THROW(EnumUtils::GetCount<Unpublished>(), std::logic_error);
}

TEST(EnumUtils, NamesLeadToValuesAndBack) {
  EXPECT_EQ(EnumName(Resources::Wood), "Wood");
  EXPECT_EQ(EnumName(Resources(-5)), "-5");

  // No member and no expected result has this value, so a fallback can't pass for a parsed one.
  const auto fallback = Rarities(7);
  const struct {
    const char* text;
    Rarities value;
  } cases[] = {
      {" Rare ", Rarities::Rare},
      {"rare", fallback},
      {"-353679320", Rarities::Common},
      {"12345", Rarities(12345)},
      {"4294967296", fallback},
      {"Common, Rare", Rarities(int(Rarities::Common) | int(Rarities::Rare))},
      {"Common, Gold", fallback},
      {"Common,", fallback},
      {"", fallback},
      {" ", fallback},
  };
  // Spaces around a name are ignored but case counts. A number is taken even if no member has it,
  // unless it needs more than 32 bits, as 4294967296 does. Names joined by commas are combined bit
  // by bit, and one unknown or empty part spoils the whole text.
  for (auto& [text, value] : cases) {
    EXPECT_EQ(EnumUtils::SafeParse(text, fallback), value) << '"' << text << '"';
  }
  EXPECT_EQ(EnumUtils::Parse<Rarities>("Common"), Rarities::Common);
  EXPECT_THROW(EnumUtils::Parse<Rarities>("Gold"), std::invalid_argument);
}

TEST(EnumUtils, RemovesWhatIsNoMember) {
  // Only 5 and -2 have no member. What stays keeps its order, and the second Desk isn't dropped as
  // a duplicate.
  std::vector<Device> list{Device(5), Device::Desk, Device(-2), Device::Phone, Device::Desk};
  EnumUtils::RemoveInvalidEntries(list);
  EXPECT_THAT(list, ElementsAre(Device::Desk, Device::Phone, Device::Desk));
}

TEST(BitFlags32, TellsMasksAndIndexesApart) {
  BitFlags32 flags = 0b0111;
  // 0111 contains both bits of 0101, which is enough for isSet but not for isAllSet.
  EXPECT_TRUE(flags.isSet(0b0101));
  EXPECT_FALSE(flags.isAllSet(0b0101));
  EXPECT_FALSE(flags.isAnySet(0b1000));
  // Clears the bits of the mask alone: 0111 without 0101 leaves 0010.
  flags.set(0b0101, false);
  EXPECT_EQ(flags.m_flags, 0b0010);
  flags.setIndex(33, false);
  // Only the lowest five bits of an index count, so -1 means bit 31.
  flags.setIndex(-1, true);
  EXPECT_TRUE(flags.isIndexSet(31));
  EXPECT_FALSE(flags.isIndexSet(32));
  // Members serve as indexes here: 0, 1, 33 and -1 give bits 0, 1, 1 and 31, together 0x80000003.
  EXPECT_EQ(BitFlags32::AllSelectedNonFlags<Device>().m_flags, int(0x80000003));
  EXPECT_EQ(BitFlags32::AllSelected<Rarities>().m_flags,
            int(Rarities::Common) | int(Rarities::Uncommon) | int(Rarities::Rare) |
                int(Rarities::SuperRare));
}

}  // namespace
