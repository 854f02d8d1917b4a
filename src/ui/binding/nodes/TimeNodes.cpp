// Nodes that count time: clocks, countdowns, and what moves between two places.
#include "core/CoroutineUtils.h"
#include "core/TimeUtils.h"
#include "engine/language/Format.h"
#include "engine/math/Vector3.h"
#include "enums/Strings.h"
#include "net/ServerTime.h"
#include "protocol/Squads.h"
#include "texts/StringTable.h"
#include "ui/binding/nodes/MathNodes.h"

namespace {

/// The server's clock.
class CurrentTime : public BinderNode {
 public:
  float secondsBetweenRefreshes = 0;  // every frame
  Bindable<DateTime> Now;

  void Refresh() override { Now = ServerTime::CurrentTime(); }

 protected:
  void OnEnable() override {
    BinderNode::OnEnable();
    StartTask(Run());
  }
  // The loop in Run has no end of its own. If it weren't stopped here, each enabling would add
  // another one.
  void OnDisable() override { StopAllTasks(); }

 private:
  Task Run() {
    while (true) {
      // The wait comes before the refresh. Its length is read anew in each round, so a change
      // applies from the next wait on.
      co_await Seconds(secondsBetweenRefreshes);
      Refresh();
    }
  }
};
MEMBERS(CurrentTime, secondsBetweenRefreshes, Now)

class DateOffset : public BinderNode {
 public:
  BindReference Input, Offset;
  Bindable<DateTime> Output;
  // A negative Offset gives an earlier moment.
  void Refresh() override { Output = Read<DateTime>(Input) + Read<TimeSpan>(Offset); }
};
MEMBERS(DateOffset, Input, Offset, Output)

class AddToDateTime : public BinderNode {
 public:
  BindReference TimeSpanToAdd, DateTimeToAddTo;
  Bindable<DateTime> Output;
  void Refresh() override {
    Output = Read<DateTime>(DateTimeToAddTo) + Read<TimeSpan>(TimeSpanToAdd);
  }
};
MEMBERS(AddToDateTime, TimeSpanToAdd, DateTimeToAddTo, Output)

class TimeStampToDateTime : public ConversionNode<std::int64_t, DateTime> {
  DateTime Compute(std::int64_t stamp) const override { return TimeUtils::FromUnixTime(stamp); }
};
MEMBERS(TimeStampToDateTime)

class IntToTimeSpan : public ConversionNode<int, TimeSpan> {
  TimeSpan Compute(int seconds) const override { return TimeSpan::FromSeconds(seconds); }
};
MEMBERS(IntToTimeSpan)

class TimeSpanToDays : public ConversionNode<TimeSpan, int> {
  // The added half makes a half day count as a whole one: 36 hours are 1.5 days, and 1.5 + 0.5
  // gives 2. TimeSpanToSeconds does the same with seconds.
  int Compute(TimeSpan span) const override { return ToInt(span.TotalDays() + 0.5); }
};
MEMBERS(TimeSpanToDays)

class TimeSpanToSeconds : public ConversionNode<TimeSpan, int> {
  int Compute(TimeSpan span) const override { return ToInt(span.TotalSeconds() + 0.5); }
};
MEMBERS(TimeSpanToSeconds)

/// How long a way takes; the greatest time for what doesn't move.
class TraversalTime : public BinderNode {
 public:
  BindReference Distance, UnitsPerSecond;
  Bindable<TimeSpan> Time;
  void Refresh() override {
    // A distance of 120 at 40 units per second takes 3 seconds. The division is one of floats, so
    // a speed of 0 with a distance above 0 gives infinity.
    Time = TimeSpan::FromSeconds(Read<float>(Distance) / Read<float>(UnitsPerSecond));
  }
};
MEMBERS(TraversalTime, Distance, UnitsPerSecond, Time)

/// How far a span of time has passed, 1 at its end; one without length is over once it begins.
float ProgressAt(DateTime now, DateTime start, DateTime end) {
  // Without this, a span without length would divide by 0.
  if (start == end) return now < start ? 0 : 1;
  // The result isn't limited here: 30 seconds into a span of 120 it is 0.25, and 30 seconds before
  // the start it is -0.25. The callers cap `now` at the end, so a span that ends after its start
  // doesn't go above 1.
  return static_cast<float>((now - start).TotalSeconds() / (end - start).TotalSeconds());
}

// With a start at second 100, an end at 160 and a clock at 115, 15 seconds have passed, 45 remain
// and the progress is 0.25.
class Progress : public BinderNode {
 public:
  BindReference StartTime, EndTime, CurrentTime;
  Bindable<TimeSpan> ElapsedTime, RemainingTime;
  Bindable<float> ProgressAmount;

  void Refresh() override {
    const DateTime clock = Read<DateTime>(CurrentTime);
    // An end that equals a default DateTime counts as none, and the clock takes its place. Nothing
    // remains then, and with a start the progress is 1.
    const DateTime end = Read<DateTime>(EndTime) == DateTime() ? clock : Read<DateTime>(EndTime);
    // Time stops at the end, so the remaining time doesn't fall below 0 and the elapsed time stops
    // growing.
    const DateTime now = std::min(clock, end);
    RemainingTime = end - now;
    // The remaining time needs no start and is already written; the other two outputs keep their
    // last values.
    if (!StartTime) return;
    const DateTime start = Read<DateTime>(StartTime);
    ElapsedTime = now - start;
    ProgressAmount = ProgressAt(now, start, end);
  }
};
MEMBERS(Progress, StartTime, EndTime, CurrentTime, ElapsedTime, RemainingTime, ProgressAmount)

/// Where somebody on the march is by now, and when he arrives.
class TaskProgress : public BinderNode {
 public:
  BindReference ServerTask, CurrentTime;
  Bindable<TimeSpan> ElapsedTime, RemainingTime, TotalTime;
  Bindable<float> ProgressAmount;
  Bindable<Vector3> CurrentPosition, StartPosition, EndPosition;

  void Refresh() override {
    const Server::Task task = Read<Server::Task>(ServerTask);
    // Without a task id these initial values are what is written below, so nothing stays from an
    // earlier march.
    TimeSpan elapsed, remaining;
    float progress = 0;
    Vector3 from, to;
    if (!task.taskId.empty()) {
      const DateTime start = TimeUtils::FromUnixTime(task.startTime);
      const DateTime end = TimeUtils::FromUnixTime(task.endTime);
      // Once the task is over, the clock is held at its end, so whoever marches stays at the
      // destination.
      const DateTime now = std::min(Read<DateTime>(CurrentTime), end);
      remaining = end - now;
      elapsed = now - start;
      progress = ProgressAt(now, start, end);
      // A place that the task doesn't give leaves the initial vector as it is.
      if (task.startLocation) from = {task.startLocation->x, task.startLocation->y};
      if (task.endLocation) to = {float(task.endLocation->x), float(task.endLocation->y)};
    }
    RemainingTime = remaining;
    ElapsedTime = elapsed;
    ProgressAmount = progress;
    // The current time cancels out, so this is the whole span from start to end at any moment.
    TotalTime = remaining + elapsed;
    // A point on the straight line between the two: from (10, 20) to (30, 60), a progress of 0.25
    // gives (15, 30).
    CurrentPosition = from + (to - from) * progress;
    StartPosition = from;
    EndPosition = to;
  }
};
MEMBERS(TaskProgress, ServerTask, CurrentTime, ElapsedTime, RemainingTime, TotalTime,
        ProgressAmount, CurrentPosition, StartPosition, EndPosition)

/// A moment as date, time or both, as the player's clock shows it.
class DateTimeSeparator : public BinderNode {
 public:
  // The member hides the type of the same name, which is why the code below writes ::DateTime.
  BindReference DateTime;
  Bindable<std::string> Output;
  bool includeDate = true, excludeDateIfToday = false, includeTime = true;

  void Refresh() override {
    const ::DateTime local = Read<::DateTime>(DateTime).ToLocalTime();
    // The present comes from the server's clock, but both moments are turned to local time, so
    // "today" changes at the player's midnight.
    const ::DateTime today = ServerTime::CurrentTime().ToLocalTime();
    // With excludeDateIfToday on, includeDate isn't looked at: the day alone decides.
    const bool hasDate = excludeDateIfToday ? local.Date() != today.Date() : includeDate;
    if (!hasDate && !includeTime) {
      Output = "";
      return;
    }
    // A text without a date has a time for certain, since the case with neither has already
    // returned.
    const Strings format = !hasDate      ? Strings::DATE_FULL_TIME
                           : includeTime ? Strings::DATE_YEAR_MONTH_DAY_FULL_TIME
                                         : Strings::DATE_YEAR_MONTH_DAY;
    Output = Format(StringTable::GetString(format), local);
  }

 protected:
  void OnEnable() override {
    BinderNode::OnEnable();
    // Refreshing every 10 seconds brings the date into the text soon after the day changes. The
    // flag is looked at on enabling, so switching it on later starts this only at the next one.
    if (excludeDateIfToday) StartTask(Every(10, [this] { Refresh(); }));  // midnight may pass
  }
  void OnDisable() override { StopAllTasks(); }
};
MEMBERS(DateTimeSeparator, DateTime, Output, includeDate, excludeDateIfToday, includeTime)

}  // namespace
