// Messages and questions, as features use them.
#include "PagesTest.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/GeneralInfoDialog.h"

namespace {

// The pages here carry the real dialog scripts. The buttons of the question call OnOK and OnCancel
// by name and lie 400 apart, so that a tap meets one of them.
class GeneralDialogsTest : public PagesTest {
 protected:
  GeneralDialogsTest() {
    WritePages({"s_dialog_quests"});
    WritePage("s_dialog_general_info", "",
              R"({"name": "notice", "components": {"GeneralInfoDialog": {}}})");
    WritePage("s_dialog_confirmation", "", R"(
      {"name": "question", "components": {"ConfirmationDialog": {}}},
      {"template": "button", "name": "yes", "rect": {"left": 0, "top": 0},
       "set": {"Button.onClick": ["question:OnOK"]}},
      {"template": "button", "name": "no", "rect": {"left": 400, "top": 0},
       "set": {"Button.onClick": ["question:OnCancel"]}})");
  }
};

TEST_F(GeneralDialogsTest, AMessageTellsOnceThatItIsGone) {
  GeneralInfoDialog::ShowDialog({.headingText = "Login",
                                 .infoText = {"{0} is not known", {"Ann"}},
                                 .onDialogClosed = {kNoOwner, [&] { heard += "closed "; }}});
  HeardOnceLoaded();
  auto& dialog = The<GeneralInfoDialog>("notice");
  EXPECT_EQ(*dialog.InfoText, "Ann is not known");

  // Being covered is not being closed: the callback waits until the message itself leaves the
  // queue, and then runs once.
  DialogSystem::ShowPage({s_dialog_quests});
  EXPECT_EQ(HeardOnceLoaded(), "-general_info +quests");
  EXPECT_EQ(heard, "") << "the player has not read it yet";
  DialogSystem::CloseCurrentPage();
  DialogSystem::CloseAllPages(true);
  EXPECT_EQ(heard, "closed ");

  // The subject is not the record this dialog reads, so it shows "<missing>" instead of keeping
  // the text from last time.
  DialogSystem::ShowPage({s_dialog_general_info, Subject{"of another page"}});
  HeardOnceLoaded();
  EXPECT_EQ(*dialog.InfoText, "<missing>");
}

// The shop's next question must not be taken for the one that was just answered.
TEST_F(GeneralDialogsTest, AQuestionIsAnsweredOnceAndClosesBeforeItActs) {
  // The answer comes after ask has returned, so the inner lambda holds copies of name and next.
  auto ask = [&](const std::string& name, Callback<void()> next) {
    ConfirmationDialog::ShowConfirm({.headingText = "Shop",
                                     .infoText = name,
                                     .okAction = {kNoOwner,
                                                  [=, this] {
                                                    heard += name + " ";
                                                    next();
                                                  }},
                                     .cancelAction = {kNoOwner, [this] { heard += "no "; }}});
  };
  ask("gold", {kNoOwner, [&] { ask("more gold", {}); }});
  HeardOnceLoaded();
  // Closes the question about gold before its action asks the next one. The other way round, the
  // close could take away the new question.
  Tap("yes");
  EXPECT_EQ(heard, "gold ");
  EXPECT_EQ(DialogSystem::PageCount(), 1);
  EXPECT_EQ(*The<ConfirmationDialog>("question").Info, "more gold");
  HeardOnceLoaded();
  Tap("no");
  EXPECT_EQ(heard, "gold no ");
  EXPECT_TRUE(DialogSystem::Empty());

  // No question is needed, so the action runs within the call, without waiting for a tap.
  ConfirmationDialog::ShowConfirmIfNeeded(false,
                                          {.okAction = {kNoOwner, [&] { heard += "at once"; }}});
  EXPECT_EQ(heard, "gold no at once");
}

}  // namespace
