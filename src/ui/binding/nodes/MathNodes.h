/*
 * Gives calculating nodes their frame: Refresh reads the inputs as In, hands them to the Compute
 * of the derived class and writes its result to Output, so a derived class only needs to supply
 * the calculation.
 */
#pragma once

#include "ui/binding/BinderNode.h"

/// Works out one number from two.
template <class In, class Out = In>
class MathNode : public BinderNode {
  TEMPLATE_MEMBERS(MathNode, First, Second, Output)

 public:
  BindReference First, Second;
  Bindable<Out> Output;

  void Refresh() override { Output = Compute(Read<In>(First), Read<In>(Second)); }

 protected:
  virtual Out Compute(In first, In second) const = 0;
};

/// Works out one value from another.
template <class In, class Out = In>
class ConversionNode : public BinderNode {
  TEMPLATE_MEMBERS(ConversionNode, Input, Output)

 public:
  BindReference Input;
  Bindable<Out> Output;

  void Refresh() override { Output = Compute(Read<In>(Input)); }

 protected:
  virtual Out Compute(In input) const = 0;
};
