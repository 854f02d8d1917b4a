// The local world as ./run starts it, with a shell in the place of the client.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "support/ContentFolder.h"

namespace {

class LocalWorldProgram : public testing::Test {
 protected:
  // Everything after the program's own path is the client's command line, so sh takes --content as
  // $0, the content folder as $1, --data as $2 and the data folder as $3. Single quotes keep the
  // outer shell from expanding the script, which therefore can't contain any itself.
  static std::string With(const std::string& script) {
    return "'" LOCAL_WORLD "' /bin/sh -c '" + script + "' --content '" + ContentFolder().string() +
           "' --data " + Data();
  }
  static std::string Data() { return testing::TempDir() + "data"; }
  static int Run(const std::string& command) { return WEXITSTATUS(std::system(command.c_str())); }
  // A missing file reads as empty text.
  static std::string Read(const std::string& file) {
    std::ifstream in(Data() + "/" + file);
    return {std::istreambuf_iterator<char>(in), {}};
  }
};

TEST_F(LocalWorldProgram, TellsTheClientWhereItIsAndEndsWithIt) {
  EXPECT_EQ(Run(With("echo $VESHMOOR_authentication_ServerList > $3/first; exit 3")), 3);
  EXPECT_TRUE(Read("first").starts_with("https://localhost:"));
  // The shell kills itself with signal 9, which is told as 128 + 9 = 137. Were the file of roots
  // missing or empty, the kill wouldn't run and the status would be 1.
  EXPECT_EQ(Run(With("test -s $VESHMOOR_trustedRoots && kill -9 $$")), 137);
}

TEST_F(LocalWorldProgram, KeepsItsSocketsToItself) {
  // grep answers 1 when no line matches, so the client has inherited no socket.
  EXPECT_EQ(Run(With("ls -l /proc/self/fd | grep -q socket:")), 1);
}

TEST_F(LocalWorldProgram, IsFoundWhereItWas) {
  // Each call is a whole run of the program; only the data folder lasts from one to the next.
  auto address = [] {
    Run(With("echo $VESHMOOR_authentication_ServerList > $3/address"));
    return Read("address");
  };
  int tries = 0;  // another program may take the port meanwhile
  while (address() != address() && tries < 5) ++tries;
  EXPECT_LT(tries, 5);
}

TEST_F(LocalWorldProgram, TheClientEndsWithTheWorld) {
  // $PPID is the world, killed without a chance to clean up. The shell runs its trap between
  // commands, so the short sleeps let it answer TERM soon.
  Run(With("trap \"echo ended > $3/end; exit\" TERM; kill -9 $PPID; while :; do sleep 0.1; done"));
  // Waits up to 600 × 100 ms, a minute.
  for (int i = 0; i < 600 && Read("end").empty(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  EXPECT_EQ(Read("end"), "ended\n");
}

TEST_F(LocalWorldProgram, SeveralRunBesideEachOther) {
  EXPECT_EQ(Run(With("\"" LOCAL_WORLD "\" /bin/sh -c \"exit 5\" --content \"$1\" --data $3")), 5);
  EXPECT_NE(Read("world1/ports"), Read("world2/ports"));
  // The player who is known to one gets into the other.
  const std::string tell = "echo $VESHMOOR_authentication_ClientCredential $VESHMOOR_trustedRoots";
  Run(With(tell +
           " > $3/one; env -u VESHMOOR_authentication_ClientCredential"
           " -u VESHMOOR_trustedRoots \"" LOCAL_WORLD "\" /bin/sh -c \"" +
           tell + " > \\$3/other\" --content \"$1\" --data $3"));
  EXPECT_EQ(Read("one"), Read("other"));
  // Two missing files would be equal as well.
  EXPECT_GT(Read("one").size(), 20u);
}

}  // namespace
