#pragma once

#include "engine/objects/Property.h"
#include "ui/binding/BinderNode.h"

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
