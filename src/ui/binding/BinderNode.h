#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/MemberReference.h"

/// An input of a node: the value of some component, found by name.
using BindReference = MemberReference;

/// Base of the components that show values without code. A node computes its outputs, cells of its
/// own, from its inputs; other nodes read those, and the last one writes into a widget. Its inputs
/// are the BindReferences among its published members.
///
/// When a value changes, every node that depends on it refreshes before the change returns, those
/// that others depend on first, so that once is enough. Only what code changes in answer makes a
/// node refresh again: a target that corrects what it was given, for example. A circle ends after
/// one round. An error is logged with the node's name and stops no other.
class BinderNode : public Component {
 public:
  ~BinderNode() override;
  /// Computes the outputs anew.
  virtual void Refresh() = 0;

 protected:
  void OnEnable() override;

  /// The value that an input gives; where it has none, 0, false or nothing.
  template <class T>
  static T Read(const BindReference& input) {
    return input.Get<T>().value_or(T());
  }

  std::vector<const BindReference*> AllInputs() const;

 private:
  friend struct BinderWave;

  void RefreshSafely();
  void InputChanged();
  /// How many nodes lie between it and the model at most.
  int Level();

  int level_ = 0, levelOf_ = 0;  // worked out for that state of the graph
  bool waiting_ = false;
  std::vector<const BinderNode*> causes_;  // whose refreshing led to its own; for comparison only
};
