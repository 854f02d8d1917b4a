#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

/// The way through an animation that is being played. Its time counts on after the end; what loops
/// begins again, and all else keeps its last moment.
class Playhead {
 public:
  /// Times from outside that are negative or no number count as 0.
  static float Valid(float time) { return time > 0 && std::isfinite(time) ? time : 0; }

  /// Even a pose lasts so long, so that any time can be told as a part of it.
  static constexpr float kShortest = 1 / 60.f;

  Playhead() = default;
  Playhead(float length, bool loops, float at)
      : length_(length), loops_(loops), time_(at), past_(std::nextafter(time_, -1)) {}

  /// In seconds since the beginning.
  double Time() const { return time_; }
  /// The moment of the animation that shows.
  float Moment() const {
    return float(loops_ ? std::fmod(time_, length_) : std::min<double>(time_, length_));
  }
  bool Ended() const { return !loops_ && time_ >= length_; }

  /// Answers with those of the events that it came by, in their order; each once, however many
  /// rounds it took. Events have a time, `at`, and are ordered by it.
  template <class Event>
  std::vector<const Event*> Move(float seconds, const std::vector<Event>& events) {
    std::vector<const Event*> passed;
    if (!(seconds > 0)) return passed;
    time_ += seconds;
    for (const Event& event : events) {
      if (Passes(event.at)) passed.push_back(&event);
    }
    double from = loops_ ? std::fmod(past_, length_) : past_;  // what follows it comes first
    std::stable_partition(passed.begin(), passed.end(),
                          [from](const Event* event) { return event->at > from; });
    past_ = time_;
    return passed;
  }

 private:
  bool Passes(double at) const {
    if (!loops_) return past_ < at && at <= time_;
    return std::floor((past_ - at) / length_) < std::floor((time_ - at) / length_);
  }

  float length_ = 1;
  bool loops_ = false;
  double time_ = 0;
  double past_ = 0;  // events up to here have happened
};
