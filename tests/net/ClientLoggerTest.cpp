/*
 * Checks the text of the client's message log, line by line, against a clock that the test sets by
 * hand. Sends are remembered by their number, so that an acknowledgement can name its message and
 * give the time it took.
 */
#include "net/ClientLogger.h"

#include "engine/platform/Files.h"
#include "support/EngineTest.h"

namespace {

class ClientLoggerTest : public EngineTest {};

TEST_F(ClientLoggerTest, WritesALineForEachMessage) {
  Folders::temporaryCache = folder / "cache";
  DateTime now = DateTime::Of(2020, 2, 1, 12);
  auto at = [&](int milliseconds) {
    DateTime::SetUtcNow(now + TimeSpan{milliseconds * TimeSpan::kMillisecond});
  };
  // The old text is missing from the expected result, so LogStart must begin the file anew.
  Files::Write(folder / "cache/Game_client_log.txt", "of an earlier connection");
  at(0);
  ClientLogger log;
  log.LogStart("Game_client_log.txt");
  log.LogSend("SyncClocks", 20, 42);
  log.LogSend("Late", 1234567, 43);
  log.LogSend("Later", 8, 44);
  at(120);
  log.LogAck(42);
  // Message 42 is already settled, so this repeat writes no line.
  log.LogAck(42);
  log.LogRecv("Toast", 1500, TimeSpan::FromMilliseconds(3));
  at(15'500);
  log.LogSend("Last", 8, 45);
  // This also reports Late, unanswered since 0: its line shows 15,000 although 15,500 milliseconds
  // have passed.
  log.LogAck(45);

  EXPECT_EQ(*Files::Read(folder / "cache/Game_client_log.txt"),
            "[Stamp     ] [  Bytes] [  Time] I/O Operation \n"
            "[0         ] [      0] [     0]  =  Log Start  === 02/01/2020 12:00:00 \n"
            "[0         ] [     20] [     0]  => SyncClocks (42) \n"
            "[0         ] [1,234,567] [     0]  => Late (43) \n"
            "[0         ] [      8] [     0]  => Later (44) \n"
            "[120       ] [      0] [   120]  =< SyncClocks (42) \n"
            "[120       ] [  1,500] [     3] <=  Toast \n"
            "[15500     ] [      8] [     0]  => Last (45) \n"
            "[15500     ] [      0] [     0]  =< Last (45) \n"
            "[15500     ] [      0] [15,000]  =T Late (43) \n");
}

}  // namespace
