#include "definitions/ResourceAmount.h"
#include "engine/animation/AnimatorController.h"
#include "engine/assets/Sprite.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/DateTime.h"
#include "engine/objects/Property.h"
#include "engine/platform/Clock.h"
#include "ui/binding/BinderNode.h"

namespace {

/// Gives one of two values.
template <class T>
class Conditional : public BinderNode {
  TEMPLATE_MEMBERS(Conditional, Input, IfTrue, IfFalse, Output)

 public:
  BindReference Input, IfTrue, IfFalse;
  Bindable<T> Output;

  void Refresh() override { Output = Read<T>(Read<bool>(Input) ? IfTrue : IfFalse); }
};

/// Gives one of three values, by how two numbers compare.
template <class T>
class NumberConditional : public BinderNode {
  TEMPLATE_MEMBERS(NumberConditional, InputOne, InputTwo, IfEqual, IfLessThan, IfGreaterThan,
                   Output)

 public:
  BindReference InputOne, InputTwo, IfEqual, IfLessThan, IfGreaterThan;
  Bindable<T> Output;

  void Refresh() override {
    const int one = Read<int>(InputOne), two = Read<int>(InputTwo);
    Output = Read<T>(one > two ? IfGreaterThan : one < two ? IfLessThan : IfEqual);
  }
};

/// A value that the scene gives, or code.
template <class T>
class Constant : public BinderNode {
  TEMPLATE_MEMBERS(Constant, value, Output)

 public:
  Property<T> value{this};
  Bindable<T> Output;

  void Refresh() override { Output = *value; }

 protected:
  void OnChanged(const void*) override { Refresh(); }
};

#define NODE_OF(Name, ...)            \
  class Name : public __VA_ARGS__ {}; \
  MEMBERS(Name)

NODE_OF(ConditionalAnimation, Conditional<Handle<AnimatorController>>)
NODE_OF(ConditionalBool, Conditional<bool>)
NODE_OF(ConditionalColour, Conditional<Colour>)
NODE_OF(ConditionalDateTime, Conditional<DateTime>)
NODE_OF(ConditionalEnum, Conditional<int>)
NODE_OF(ConditionalFloat, Conditional<float>)
NODE_OF(ConditionalInt, Conditional<int>)
NODE_OF(ConditionalLong, Conditional<std::int64_t>)
NODE_OF(ConditionalResourceAmount, Conditional<ResourceAmount>)
NODE_OF(ConditionalSprite, Conditional<Handle<Sprite>>)
NODE_OF(ConditionalString, Conditional<std::string>)
NODE_OF(ConditionalTimeSpan, Conditional<TimeSpan>)
NODE_OF(ConditionalVector3, Conditional<Vector3>)

NODE_OF(NumberConditionalColour, NumberConditional<Colour>)

NODE_OF(ConstantAnimation, Constant<Handle<AnimatorController>>)
NODE_OF(ConstantBool, Constant<bool>)
NODE_OF(ConstantColour, Constant<Colour>)
NODE_OF(ConstantFloat, Constant<float>)
NODE_OF(ConstantInt, Constant<int>)
NODE_OF(ConstantLong, Constant<std::int64_t>)
NODE_OF(ConstantSprite, Constant<Handle<Sprite>>)
NODE_OF(ConstantString, Constant<std::string>)
NODE_OF(ConstantVector3, Constant<Vector3>)

/// A member of an enumeration that client and server share, by its name. Between nodes it is a
/// number, as all enumerations are.
class ConstantEnum : public BinderNode {
 public:
  std::string enumValue;
  Bindable<int> Output;
  void Refresh() override { Output = CRCUtils::GenerateInt(enumValue); }
};
MEMBERS(ConstantEnum, enumValue, Output)

/// Moves from one number to another once it is told to, and otherwise stays where it is.
template <class T>
class Blend : public Component {
  TEMPLATE_MEMBERS(Blend, Start, End, Output, blendTime, StartBlend)

 public:
  BindReference Start, End;
  Bindable<T> Output;
  float blendTime = 0;  // in seconds; 0: it never does

  void StartBlend() {
    if (!(blendTime > 0)) return;
    StopAllTasks();
    wasTold_ = true;
    passed_ = 0;
    StartTask(Run());
  }

 protected:
  /// What it did while nobody could see it is over.
  void OnEnable() override {
    if (wasTold_) passed_ = blendTime;
    Show();
  }

 private:
  void Show() {
    if (!(blendTime > 0)) return;
    const double from = Start.Get<T>().value_or(T()), to = End.Get<T>().value_or(T());
    const double value = from + (to - from) * std::clamp<double>(passed_ / blendTime, 0, 1);
    if constexpr (std::is_integral_v<T>) {
      Output = RoundToInt<T>(value);
    } else {
      Output = static_cast<T>(value);
    }
  }
  Task Run() {
    while (passed_ < blendTime) {
      passed_ += Clock::DeltaTime();
      Show();
      co_await NextFrame();
    }
  }

  bool wasTold_ = false;
  float passed_ = 0;
};
NODE_OF(BlendFloat, Blend<float>)
NODE_OF(BlendInt, Blend<int>)

}  // namespace
