/*
 * Turns the keys of one animated member into a value for any time. Types made of floats are split
 * into one curve per number, while others keep a list of boxed values that hold until the next
 * key. The constructor makes that choice through NumbersOf, and Duration and At follow it by
 * looking at numbers_. The constructor refuses an empty list, so both may rely on a first key.
 */
#include "engine/animation/AnimationTrack.h"

#include <array>
#include <bit>

/// A type that is made of numbers, each of which moves along a curve of its own.
struct AnimationTrack::Numbers {
  static constexpr std::size_t kMost = 4;

  const std::type_info& type;
  std::size_t count;
  void (*read)(const ContentValue& value, float* numbers);
  void (*write)(std::any& value, const float* numbers);
};

namespace {

template <class T>
using NumbersIn = std::array<float, sizeof(T) / sizeof(float)>;

template <class T>
void ReadNumbers(const ContentValue& value, float* numbers) {
  T read;
  Content<T>::Load(read, value);
  // The cast compiles only if T is exactly as large as its floats and trivially copyable.
  std::ranges::copy(std::bit_cast<NumbersIn<T>>(read), numbers);
}

template <class T>
void Set(std::any& value, T now) {
  // Overwrites the value in place where the type already fits, so the caller's room is reused from
  // one call to the next; an empty or different one is replaced.
  if (T* old = std::any_cast<T>(&value)) {
    *old = now;
  } else {
    value = now;
  }
}

template <class T>
void WriteNumbers(std::any& value, const float* numbers) {
  NumbersIn<T> now;
  std::copy_n(numbers, now.size(), now.begin());
  Set(value, std::bit_cast<T>(now));
}

/// Rotations turn by their angles, so that keys can ask for several rounds.
void WriteAngles(std::any& value, const float* numbers) {
  Set(value, Quaternion::Euler({numbers[0], numbers[1], numbers[2]}));
}

}  // namespace

// A count may not exceed kMost, the size of the buffers that callers pass. Quaternions have 3
// here, not 4, as their curves hold angles and only WriteAngles makes a rotation of them.
const AnimationTrack::Numbers* AnimationTrack::NumbersOf(const std::type_info& type) {
  static const Numbers all[] = {
      {typeid(float), 1, &ReadNumbers<float>, &WriteNumbers<float>},
      {typeid(Vector2), 2, &ReadNumbers<Vector2>, &WriteNumbers<Vector2>},
      {typeid(Vector3), 3, &ReadNumbers<Vector3>, &WriteNumbers<Vector3>},
      {typeid(Colour), 4, &ReadNumbers<Colour>, &WriteNumbers<Colour>},
      {typeid(Quaternion), 3, &ReadNumbers<Vector3>, &WriteAngles},
  };
  for (const Numbers& one : all) {
    if (one.type == type) return &one;
  }
  return nullptr;
}

AnimationTrack::AnimationTrack(const std::string& name, const ContentValue& keys)
    : target(name, keys) {
  // IsField is asked first because Type() is null for an operation without argument.
  if (!target.IsField() || !target.Type()->fresh) keys.Fail("this can't be animated");
  if (keys.Size() == 0) keys.Fail("expected keys");
  numbers_ = NumbersOf(target.Type()->type);
  if (numbers_) curves_.resize(numbers_->count);
  for (std::size_t i = 0; i < keys.Size(); ++i) {
    Curve::Key key = Curve::ReadKey(keys, i);
    const ContentValue value = keys.At(i).At(1);
    if (!numbers_) {
      steps_.push_back({key.time, target.Type()->fresh(value)});
      continue;
    }
    float numbers[Numbers::kMost];
    numbers_->read(value, numbers);
    // The curves share time and bend of the key and differ in the value alone, which is why
    // Duration can ask just the first.
    for (std::size_t n = 0; n < curves_.size(); ++n) {
      key.value = numbers[n];
      curves_[n].keys.push_back(key);
    }
  }
}

float AnimationTrack::Duration() const {
  return numbers_ ? curves_.front().Duration() : steps_.back().time;
}

const std::any& AnimationTrack::At(float time, std::any& room) const {
  if (numbers_) {
    float now[Numbers::kMost];
    for (std::size_t i = 0; i < curves_.size(); ++i) now[i] = curves_[i].At(time);
    numbers_->write(room, now);
    return room;
  }
  // The search begins at the second step, so next[-1] exists even for a time before the first key.
  // With steps at 0, 1 and 2, time 1.5 finds the one at 2 and answers with that of 1.
  auto next = std::find_if(steps_.begin() + 1, steps_.end(),
                           [time](const Step& step) { return time < step.time; });
  return next[-1].value;
}
