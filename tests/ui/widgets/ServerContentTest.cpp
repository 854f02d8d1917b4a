/*
 * Checks which part of a page shows while a question to the server is open, answered, refused or
 * lost. Each question leaves its answer handler in answers, so a test decides when and in what
 * order answers come, and Seen then runs a frame and lists the visible parts.
 */
#include "ui/widgets/ServerContent.h"

#include "support/WidgetTest.h"

namespace {

constexpr int kHandled = 0, kLost = -1, kRefused = -77;

/// A page that counts what it asks, and a server that answers when the test says so.
class ServerContentTest : public WidgetTest {
 protected:
  ServerContentTest() {
    Show(R"({"template": "server_content", "children": [
      {"name": "rows", "rect": {}, "in": "answer"}]})");
    The<ServerContent>("server_content").Ask({kNoOwner, [this](const AckHandler& answered) {
                                                answers.push_back(answered);
                                              }});
  }
  /// What the player sees of it.
  std::string Seen() {
    Frames(1);
    std::string seen;
    for (const char* part : {"rows", "waiting", "nothing", "refused"}) {
      if (Named(part).ActiveInHierarchy()) seen += std::string(seen.empty() ? "" : " ") + part;
    }
    return seen;
  }

  std::vector<AckHandler> answers;
};

TEST_F(ServerContentTest, ShowsWhatBecomesOfTheQuestion) {
  EXPECT_EQ(Seen(), "waiting");
  answers.back()(1, kRefused);
  EXPECT_EQ(Seen(), "refused");
  Tap("again");
  EXPECT_EQ(answers.size(), 2u);
  EXPECT_EQ(Seen(), "waiting");
  // The first handler is still held, so it can be called after the second question was put. Such a
  // late answer must change nothing.
  answers.front()(1, kHandled);
  EXPECT_EQ(Seen(), "waiting") << "that was the answer to the first";
  answers.back()(2, kHandled);
  EXPECT_EQ(Seen(), "rows");
  The<ServerContent>("server_content").Empty = true;
  EXPECT_EQ(Seen(), "rows waiting") << "what was asked for may follow the answer";
  // The 0.6 s here outlast the time for which an empty page still waits for content.
  Frames(12, 0.05);
  EXPECT_EQ(Seen(), "rows nothing");
}

TEST_F(ServerContentTest, AsksAgainAfterALostConnectionWhileThePageIsSeen) {
  answers.back()(1, kLost);
  EXPECT_EQ(Seen(), "waiting");
  Frames(30, 0.1);
  EXPECT_EQ(answers.size(), 2u);
  answers.back()(2, kLost);
  // While hidden the page must not ask, however long that takes; the first frame after it shows
  // again makes up for it.
  Named("canvas").SetActive(false);
  Frames(30, 0.1);
  EXPECT_EQ(answers.size(), 2u);
  Named("canvas").SetActive(true);
  Frames(1);
  EXPECT_EQ(answers.size(), 3u);
  answers.back()(-1, kLost);
  EXPECT_EQ(Seen(), "refused") << "the session is over";
}

}  // namespace
