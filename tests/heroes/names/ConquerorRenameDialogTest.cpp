// Another name for the hero, by touches.
#include "heroes/names/ConquerorRenameDialog.h"

#include "enums/ErrorTypes.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "model/PagesTest.h"
#include "protocol/Heroes.h"
#include "protocol/Resources.h"
#include "support/LateNews.h"
#include "texts/StringTable.h"

namespace {

using enum GuiPageIdentifier;

// Each test begins with Open and then works the dialog through its own widgets, reading its
// bindings where a touch has no visible result.
class ConquerorRenameDialogTest : public PagesTest {
 protected:
  void Open() {
    OpenPage(s_menu_hero);
    Press("state/rename");
    ASSERT_TRUE(Shows(s_dialog_conqueror_rename));
  }
  ConquerorRenameDialog& Dialog() { return The<ConquerorRenameDialog>("rename_hero"); }
  // The flag and the text are polled together, so a warning left from another rule does not pass
  // for the one that is awaited.
  bool Warns(Strings text) {
    return Until([&] {
      return Dialog().ShowNameValidityWarning &&
             *Dialog().NameValidityWarning == StringTable::GetString(text);
    });
  }
  /// To the question that comes before gold is spent.
  void Buy() {
    // It returns as soon as the purchase is confirmed, so callers have to wait for its outcome
    // themselves.
    Press("rename_hero/buy");
    ASSERT_TRUE(Shows(s_dialog_purchase_confirm));
    Press("ok");
  }
  static int Gold() { return PlayerState::StockOf(Resources::Gold); }
};

TEST_F(ConquerorRenameDialogTest, ATakenNameIsToldAndAFreeOneBought) {
  Open();
  // Both are read before anything is bought, because the price is later compared with what has
  // gone from the stock.
  const int gold = Gold(), price = Dialog().PremiumCost->Amount;
  EXPECT_FALSE(Dialog().NameValidForPurchase) << "it is his own";
  Enter("rename_hero/field", "Osric");
  Hit(Key::Enter);
  EXPECT_TRUE(Warns(Strings::RENAME_CONQUEROR_ERROR_INVALID_ALREADY_TAKEN));
  EXPECT_FALSE(Usable("rename_hero/buy"));

  Enter("rename_hero/field", "Aldis the Bold");
  Buy();
  EXPECT_TRUE(Until([] { return Me().Name() == "Aldis the Bold"; }));
  EXPECT_TRUE(Shows(None));
  EXPECT_TRUE(Until([&] { return Gold() == gold - price; }));
  // Gold buys a token and the renaming uses it up, so none is left over.
  EXPECT_EQ(PlayerState::StockOf(Resources::HeroRenameToken), 0);
}

/// Though the request itself is acknowledged, before or after that.
TEST_F(ConquerorRenameDialogTest, ARefusedNameKeepsTheDialogAndTheToken) {
  const LateNews late;
  Open();
  // With no answer to the validation the dialog has no objection to "Osric", and it is the rename
  // request that gets refused.
  world.game.On<Server::RequestValidatePlayerName>([](auto&, const auto&) {});  // says nothing
  Enter("rename_hero/field", "Osric");
  Buy();
  EXPECT_TRUE(Warns(Strings::RENAME_CONQUEROR_ERROR_INVALID_ALREADY_TAKEN));
  EXPECT_TRUE(Until([&] { return !Dialog().RenameInProgress; }));
  EXPECT_EQ(DialogSystem::CurrentlyOpenPage(), s_dialog_conqueror_rename);
  EXPECT_EQ(*The<InputField>("rename_hero/field").text, "Osric");

  // Read after the first purchase: the token from it is still there, so this name goes through
  // "ok" instead of "buy" and costs nothing more.
  const int gold = Gold();
  Enter("rename_hero/field", "Quillan");
  Press("rename_hero/ok");
  EXPECT_TRUE(Until([] { return Me().Name() == "Quillan"; }));
  EXPECT_EQ(Gold(), gold);
}

TEST_F(ConquerorRenameDialogTest, TokensAndNamesThatAreRefusedAreNoSecret) {
  world.game.Refuse<Server::RequestResourcePurchase>();
  world.game.Refuse<Server::RequestRenameHero>();
  Open();
  Enter("rename_hero/field", "Quillan");
  Buy();
  ASSERT_TRUE(Shows(s_dialog_general_info));
  // A purchase that fails must not be followed by the rename request.
  EXPECT_FALSE(world.game.Take<Server::RequestRenameHero>());
  // The message has to go first, since the next refusal opens the same kind of dialog and would
  // otherwise seem to be there already.
  DialogSystem::CloseCurrentPage();
  ASSERT_TRUE(Shows(s_dialog_conqueror_rename));

  Dialog().SetCurrentName();
  EXPECT_TRUE(Shows(s_dialog_general_info));
  EXPECT_FALSE(Dialog().RenameInProgress);
}

TEST_F(ConquerorRenameDialogTest, SaysWhatIsWrongWithAName) {
  Open();
  // The lengths are 0, 2, 21 and 7 characters, so the last name is refused for its brackets and
  // not for its length.
  const struct {
    const char* name;
    Strings warning;
  } cases[] = {{"", Strings::RENAME_CONQUEROR_ERROR_MIN_LENGTH},
               {"Al", Strings::RENAME_CONQUEROR_ERROR_MIN_LENGTH},
               {"Aldis of the Lanterns", Strings::RENAME_CONQUEROR_ERROR_MAX_LENGTH},
               {"<Aldis>", Strings::RENAME_CONQUEROR_ERROR_INVALID_CHARACTER}};
  for (const auto& [name, warning] : cases) {
    The<InputField>("rename_hero/field").text = name;
    EXPECT_TRUE(Warns(warning)) << name;
    EXPECT_FALSE(Dialog().NameValidForPurchase) << name;
  }
  // Read with no wait in between: the warning goes as soon as the text is in order, but that alone
  // does not make the name one to buy.
  The<InputField>("rename_hero/field").text = "Aldis";
  EXPECT_FALSE(Dialog().ShowNameValidityWarning || Dialog().NameValidForPurchase);
}

}  // namespace
