/*
 * Checks which addresses OpenAddress hands to the opener. A recording opener takes the place of
 * the real one, so nothing is launched; web, mail and market links must reach it, in capitals too,
 * and files, shares, paths, options and empty text must not.
 */
#include "engine/platform/Application.h"

#include "support/EngineTest.h"

namespace {

class ApplicationTest : public EngineTest {};

TEST_F(ApplicationTest, OpensNoAddressThatTheSystemMightRun) {
  std::string opened;
  Application::addressOpener = {kNoOwner, [&](const std::string& address) { opened = address; }};
  struct Case {
    const char* address;
    bool isOpened;
  };
  const Case cases[] = {{"https://example.org/news", true},
                        {"HTTP://example.org", true},
                        {"mailto:help@example.org", true},
                        {"market://details?id=game", true},
                        {"file:///tmp/evil.desktop", false},
                        {"smb://10.0.0.1/share", false},
                        {"/usr/bin/game", false},
                        {"--help", false},
                        {"", false}};
  for (const auto& [address, isOpened] : cases) {
    // None of the addresses is this word, so even the empty one shows whether it was passed on.
    opened = "nothing";
    Application::OpenAddress(address);
    EXPECT_EQ(opened, isOpened ? address : "nothing");
  }
}

}  // namespace
