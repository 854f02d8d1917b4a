#pragma once

#include "ui/binding/BinderNode.h"

/// Answers a question about two values of any kind.
class ComparisonNode : public BinderNode {
 public:
  BindReference First, Second;
  Bindable<bool> Output;

  void Refresh() override { Output = Answer(); }

 protected:
  virtual bool Answer() const = 0;
  /// Below 0 when the first comes first; nothing where the two have no order. A missing second
  /// value comes before every other.
  std::optional<int> CompareInputs() const;
};

/// Answers a question about a list of flags; those that are not set are left out.
class FlagsNode : public BinderNode {
 public:
  std::vector<BindReference> Inputs;
  Bindable<bool> Output;
};
