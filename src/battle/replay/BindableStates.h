#pragma once

#include <any>
#include <map>

#include "battle/replay/BattleStep.h"
#include "core/math/MathUtils.h"
#include "engine/objects/Bindable.h"

/// What each cell will hold at the point up to which a timeline has been built. Nobody asks when it
/// is played.
class ParsedValues {
 public:
  /// What it holds now, until a step sets it.
  template <class T>
  T& Of(const Bindable<T>& cell) {
    auto [entry, isNew] = values_.try_emplace(&cell);
    if (isNew) entry->second = cell.Value();
    return *std::any_cast<T>(&entry->second);
  }

 private:
  std::map<const BindableBase*, std::any> values_;
};

/// Sets a cell. Steps that set cells are made in the order in which they are played, since each
/// puts back the value that the one before it will have left.
template <class T>
class SetBindableValueState : public BattlePresentationState {
 public:
  SetBindableValueState(ParsedValues& parsed, Bindable<T>& cell, T target)
      : parsed_(parsed), cell_(cell), target_(std::move(target)), previous_(parsed.Of(cell)) {
    parsed.Of(cell) = target_;
  }

  void Apply() override { Set(target_); }
  void Revert() override { Set(previous_); }
  void ForgetParsedValue() override {
    if (cell_) parsed_.Of(*cell_) = previous_;
  }

 protected:
  /// What a part of the scene shows may go before the timeline.
  void Set(const T& value) {
    if (cell_) *cell_ = value;
  }

  ParsedValues& parsed_;
  const Handle<Bindable<T>> cell_;
  const T target_, previous_;
};

/// Lets a number run to its new value.
class LerpBindableValueState : public SetBindableValueState<float> {
 public:
  LerpBindableValueState(ParsedValues& parsed, Bindable<float>& cell, float target, float duration)
      : SetBindableValueState(parsed, cell, target), duration_(duration) {}

  void Enter(float elapsed) override { elapsed_ = elapsed; }
  bool Update(float seconds) override {
    elapsed_ += seconds;
    Set(duration_ > 0 ? MathUtils::Lerp(previous_, target_, elapsed_ / duration_) : target_);
    return elapsed_ >= duration_;
  }
  float CalculatePredictedDuration() override { return duration_; }

 private:
  const float duration_;
  float elapsed_ = 0;
};
