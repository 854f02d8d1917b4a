/*
 * Checks four small diagnostic tools: the exception log, the performance figures, a fading caption
 * and a timer. Each test sets the clock or the frame length itself, so that dates, averages and
 * durations come out as exact values. Results are read from the log file, from a Text component or
 * from the logged lines.
 */
#include "diagnostics/ErrorHandler.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/debug/DebugPerformance.h"
#include "diagnostics/debug/PerfTimer.h"
#include "diagnostics/debug/QACaptureUI.h"
#include "engine/platform/Files.h"
#include "support/WidgetTest.h"

namespace {

class DebugToolsTest : public WidgetTest {};

TEST_F(DebugToolsTest, EveryPlaceThatFailsIsWrittenOnce) {
  Folders::persistentData = folder;
  // The time is given as local and converted, so the header reads 2:07:09 PM in any time zone.
  DateTime::SetUtcNow(DateTime::Of(2024, 3, 5, 14, 7, 9, DateTime::Kind::Local).ToUniversalTime());
  SceneObject::New("errors").Add<ErrorHandler>();
  Frames(1, 0);
  Log::Error("no exception");
  EXPECT_FALSE(ErrorHandler::ErrorHasOccured);
  ErrorHandler::ExceptionHandlers +=
      {kNoOwner, [&](const std::string& text, const std::string&) { heard += text; }};
  // The first two share a stack trace, so "two" is dropped although its text differs; "three" has
  // another trace and is kept.
  Log::Write({LogLine::Exception, "one", "here\n"});
  Log::Write({LogLine::Exception, "two", "here\n"});
  Log::Write({LogLine::Assert, "three", "there"});
  EXPECT_TRUE(ErrorHandler::ErrorHasOccured);
  EXPECT_EQ(heard, "onethree");
  std::string start = "=========================\nTuesday, March 05, 2024 2:07:09 PM\n";
  EXPECT_EQ(Files::Read(folder / "exception_log.txt"),
            start + "one\nhere\n\n" + start + "three\nthere\n");
}

TEST_F(DebugToolsTest, PerformanceInFigures) {
  Show(R"({"name": "figure", "rect": {}, "components": {"Text": {"text": "old"},
           "DebugPerformance": {}}})");
  Text& text = The<Text>("figure");
  auto& performance = The<DebugPerformance>("figure");
  Frames(11, 0.04);
  EXPECT_EQ(*text.text, "");
  Frames(1, 0.04);
  EXPECT_EQ(*text.text, "25.32FPS 39.5ms");  // the first frame was a shorter one
  // Thirteen frames are enough for the next refresh. While no MapPools function is set, the
  // previous text stays.
  performance.display = DebugPerformance::Display::TilePools;
  Frames(13, 0.04);
  EXPECT_EQ(*text.text, "25.32FPS 39.5ms");
  GameFacts::MapPools = {kNoOwner, [] { return std::string("Tile pool 1 / 2"); }};
  Frames(13, 0.04);
  EXPECT_EQ(*text.text, "Tile pool 1 / 2");
  performance.display = DebugPerformance::Display::Tiles;
  Frames(13, 0.04);
  EXPECT_EQ(*text.text, "0 Tiles 0 Chunks");
}

TEST_F(DebugToolsTest, ACaptionFadesAndGoes) {
  Show(R"({"name": "caption", "rect": {}, "components": {
           "Text": {"text": "saved", "colour": "#ffffff80"}, "QACaptureUI": {"text": "caption"}}})");
  Text& text = The<Text>("caption");
  // After 0.6 s the caption is still visible, after 0.8 s its alpha is 0 but the component
  // remains, and after 1.2 s that is gone too.
  Frames(6, 0.1);
  EXPECT_GT(text.colour->a, 0);
  Frames(2, 0.1);
  EXPECT_EQ(text.colour->a, 0);
  EXPECT_EQ(Scenes::FindAll<QACaptureUI>().size(), 1u);
  Frames(4, 0.1);
  EXPECT_EQ(Scenes::FindAll<QACaptureUI>().size(), 0u);
}

TEST_F(DebugToolsTest, CheckpointsCountFromTheBeginning) {
  DateTime::SetUtcNow(DateTime::Of(2024, 3, 5, 14, 7, 9, DateTime::Kind::Utc));
  PerfTimer timer("Load");
  Frames(1, 0.25);
  timer.Checkpoint("scene");
  Frames(1, 0.5);
  // Counted from the timer's construction, not from the last checkpoint: 250 + 500 = 750 ms.
  timer.Checkpoint("texts");
  EXPECT_EQ(logged, (std::vector<std::string>{"Load: 250 ms - scene", "Load: 750 ms - texts"}));
}

}  // namespace
