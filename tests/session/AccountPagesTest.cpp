// What players do on the pages of their account, by touches and keys.
#include "SessionTest.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Selectable.h"

namespace {

using Server::AccountType;

class AccountPagesTest : public SessionTest {
 protected:
  void Enter(const std::string& field, const std::string& text) {
    TapOnceThere(field);
    Hit(Key::End);
    while (!The<InputField>(field).text->empty()) Hit(Key::Backspace);
    Type(text);
    Hit(Key::Enter);
  }
  bool Says(const std::string& words) {
    return Until([&] {
      const Handle<Text> info = TextOf("info");
      return info && info->text->find(words) != std::string::npos;
    });
  }
};

TEST_F(AccountPagesTest, ANewPlayerChoosesHisHero) {
  world.isNewToPlayers = true;
  Start();
  ASSERT_TRUE(Reaches(Page::s_menu_initial_player_info));
  Frames(10, 0.05);
  EXPECT_FALSE(The<Selectable>("start").CanBeUsed());
  TapOnceThere("avatar_card");
  TapOnceThere("start");
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(PlayerState::me->Name(), "Aldis");
}

TEST_F(AccountPagesTest, AGuestRegistersLeavesAndComesBack) {
  Start();
  ASSERT_TRUE(EntersGame());
  const std::string player = PlayerState::me->PlayerId;
  TapOnceThere("account");
  ASSERT_TRUE(Reaches(Page::s_menu_guest_login));
  Enter("email/field", "aldis@example.com");
  Enter("password/field", "heather");
  Enter("repeat/field", "heathen");
  EXPECT_FALSE(The<Selectable>("register").CanBeUsed());
  Enter("repeat/field", "heather");
  TapOnceThere("register");
  TapOnceThere("question/ok");
  ASSERT_TRUE(Says("email"));
  EXPECT_EQ(Account().AccountType, AccountType::GuestPendingVerification);
  DialogSystem::CloseCurrentPage();
  const int number = world.authentication.Latest();
  Authentication::Account account = *world.authentication.Find(number);
  account.isVerified = true;  // he has followed the link in the mail
  world.authentication.Change(number, account);

  TapOnceThere("options");
  TapOnceThere("log_out");
  ASSERT_TRUE(Reaches(Page::s_menu_login_page));
  ASSERT_TRUE(Says("account"));  // the device has one that needs a login
  DialogSystem::CloseCurrentPage();
  Enter("email/field", "aldis@example.com");
  Enter("password/field", "bracken");
  TapOnceThere("sign_in");
  ASSERT_TRUE(Says("wrong"));
  DialogSystem::CloseCurrentPage();
  Enter("password/field", "heather");
  TapOnceThere("sign_in");
  ASSERT_TRUE(EntersGame());
  EXPECT_EQ(PlayerState::me->PlayerId, player);
  EXPECT_EQ(Account().AccountType, AccountType::LinkEmail);
}

}  // namespace
