/*
 * Follows the page in front through one global state and queues an event about each page as it is
 * left. OnPageEntered only notes the new page and schedules ChangePage for the next frame; until
 * then presses and frame times still count for the old page. ChangePage then reports the old page,
 * adds it to the history and starts a fresh record, in this order, since the first two steps read
 * the old record. The state has no lock, so calls must not overlap.
 */
#include "diagnostics/telemetry/NavigationCollector.h"

#include <cmath>

#include "core/CoroutineUtils.h"
#include "core/LimitedSizeList.h"
#include "diagnostics/GameFacts.h"
#include "diagnostics/telemetry/Analytics.h"
#include "engine/language/Numbers.h"
#include "engine/platform/Device.h"
#include "enums/GuiPageIdentifier.h"

using VNPlugin::TelemetryParams;

ENUM_MEMBERS(PageCategory, None, City, Map, Store, Alliance, Reports, Units, VIP, Crafting)

namespace {

using Page = NavigationCollector::Page;

constexpr int kHistorySize = 3;

struct ButtonPress {
  DateTime time;
  std::string name, path;
};

/// What is known of the page in front.
struct PageMetricData {
  GuiPageIdentifier id = GuiPageIdentifier::None;
  PageCategory category = PageCategory::None;
  DateTime enteredAt;
  std::vector<ButtonPress> buttons;
  int goldOnEnter = 0;
  float frameTimes = 0;
  int frames = 0;
  TelemetryParams metrics;

  /// The service counts within the minute: 15 after 75 seconds.
  int GetSecondsOnPage() const {
    // The default time marks the record before the first page, which counts as 0 seconds.
    return enteredAt == DateTime() ? 0 : (DateTime::UtcNow() - enteredAt).Seconds();
  }
  // Frames over the sum of their durations: 120 frames in 2.0 seconds give 60.
  int GetAverageFPS() const { return ToInt<int>(std::nearbyint(float(frames) / frameTimes)); }
};

struct PageRecord {
  GuiPageIdentifier id;
  PageCategory category;
  int seconds;
};

struct State {
  PageMetricData current;
  LimitedSizeList<PageRecord> history{kHistorySize};
  // Kept while a dialog is in front, so that closing it can lead back here.
  std::optional<Page> menuPage;
  Page entered;  // becomes the current one in the next frame
  bool waiting = false;
  float frameTime = 0;
};
Global<State> state;

TelemetryParams Buttons() {
  TelemetryParams all;
  for (const ButtonPress& press : state.current.buttons) {
    TelemetryParams one;
    one.Add("ts", ToText(press.time, "o"));
    one.Add("name", press.name);
    one.Add("path", press.path);
    // The number of entries so far is the key, so the presses are named "0", "1", "2" in the order
    // they were made.
    all.Add(std::to_string(all.Entries().size()), std::move(one));
  }
  return all;
}

TelemetryParams History() {
  TelemetryParams all;
  for (const PageRecord& record : state.history) {
    TelemetryParams one;
    one.Add("name", record.id);
    one.Add("category", record.category);
    one.Add("time", record.seconds);
    all.Add(std::to_string(all.Entries().size()), std::move(one));
  }
  return all;
}

// Has to run before the current record is replaced: "exit" values come from that record, "enter"
// values from the page that is coming.
void SendNavigationMetricData(const Page& entered) {
  const PageMetricData& left = state.current;
  TelemetryParams event;
  event.Add("monoHeapSize", Device::HeapReserved());
  event.Add("usedHeapSize", Device::MemoryInUse());
  event.Add("monoUsedSize", Device::HeapInUse());
  event.Add("exitID", left.id);
  event.Add("enterID", entered.id);
  event.Add("exitCategory", left.category);
  event.Add("enterCategory", entered.category);
  // Gold is told only while a local player is known.
  if (GameFacts::LocalPlayerId()) {
    event.Add("startingGold", left.goldOnEnter);
    event.Add("goldOnExit", GameFacts::LocalPlayersGold());
  }
  event.Add("time", left.GetSecondsOnPage());
  event.Add("fps", left.GetAverageFPS());
  if (left.metrics.HasValue()) event.Add("pageMetrics", left.metrics);
  if (!left.buttons.empty()) event.Add("buttons", Buttons());
  // The page being left isn't in it yet, since ChangePage adds it after this event.
  event.Add("history", History());
  VNPlugin::Analytics::SendTelemetryEvent("ui_navigation", std::move(event));
}

void ChangePage() {
  const Page& entered = state.entered;
  PageMetricData& current = state.current;
  // None stands for the time before the first page. It is not reported, but the next line still
  // enters it in the history.
  if (current.id != GuiPageIdentifier::None) SendNavigationMetricData(entered);
  state.history.Add({current.id, current.category, current.GetSecondsOnPage()});

  // The new record is complete before it is assigned, so goldOnEnter can still read the old value,
  // which stays if no player is known. Presses and metrics start empty. The last frame's time
  // counts as the first frame, so the average has a divisor once SetFPS has run.
  current = {.id = entered.id,
             .category = entered.category,
             .enteredAt = DateTime::UtcNow(),
             .goldOnEnter = current.goldOnEnter,
             .frameTimes = state.frameTime,
             .frames = 1};
  if (GameFacts::LocalPlayerId()) current.goldOnEnter = GameFacts::LocalPlayersGold();
  state.waiting = false;
  // The page is asked on entry; what it adds waits in the record until the page is left.
  entered.GatherPageMetrics(current.metrics);
}

}  // namespace

void NavigationCollector::OnPageEntered(std::optional<Page> page, bool fromDialogSystem) {
  // The menu system can also pass no page; that forgets the remembered one, and the call then ends
  // below without a change.
  if (!fromDialogSystem) state.menuPage = page;
  if (!page) page = state.menuPage;
  // Compared with the page noted last, which may still be waiting for its frame, so repeated
  // reports of one page schedule nothing.
  if (!page || page->id == state.entered.id) return;
  state.entered = std::move(*page);
  // Several changes within a frame become one: if City and then Store are reported, only Store is
  // entered.
  if (state.waiting) return;
  CoroutineUtils::OnNextFrame(&ChangePage);
  state.waiting = true;
}

void NavigationCollector::OnPressedButton(const std::string& name, const std::string& path) {
  // A press that opens another page counts for the page it was made on, because the change comes a
  // frame later.
  state.current.buttons.push_back({DateTime::UtcNow(), name, path});
}

void NavigationCollector::SetFPS(float frameTime) {
  // Kept besides the sum because ChangePage starts the next page's record with it.
  state.frameTime = frameTime;
  state.current.frameTimes += frameTime;
  ++state.current.frames;
}
