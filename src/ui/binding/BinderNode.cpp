/*
 * Carries a change through the graph of nodes. A changed input only puts its node into a shared
 * queue; Run, hooked into BindableBase, then refreshes the waiting nodes one by one, lowest level
 * first, and what their outputs set off joins the same queue.
 */
#include "ui/binding/BinderNode.h"

#include <algorithm>

#include "engine/objects/BaseHook.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Log.h"
#include "engine/values/TypeName.h"

MEMBERS(BinderNode, Refresh)

/// The nodes that wait for their turn while a change goes through the graph.
struct BinderWave {
  static inline std::vector<BinderNode*> waiting;
  static inline BinderNode* refreshing = nullptr;
  /// Changes whenever a node joins, so that levels are worked out again.
  static inline int graph = 1;

  static void Add(BinderNode& node) {
    if (node.waiting_) return;
    std::vector<const BinderNode*> causes;
    if (refreshing) {
      // The chain of causes grows with each step: if A changes B and B changes C, C has {A, B}.
      // Should C change A, A is found in {A, B, C} and is not queued again.
      causes = refreshing->causes_;
      causes.push_back(refreshing);
    }
    // Its target may correct what it was given, which is shown once; all else is a circle.
    if (std::ranges::count(causes, &node) > (refreshing == &node ? 1 : 0)) return;
    node.causes_ = std::move(causes);
    node.waiting_ = true;
    waiting.push_back(&node);
  }
  static void Remove(BinderNode& node) {
    if (std::exchange(node.waiting_, false)) std::erase(waiting, &node);
  }
  static void Run() {
    // Outputs written during a refresh can lead back here; the loop that is running already takes
    // up what they queue.
    if (refreshing) return;
    while (!waiting.empty()) {
      // If A feeds B and C, and B feeds C, their levels are 0, 1 and 2, so C waits for B and
      // refreshes once.
      auto next =
          std::min_element(waiting.begin(), waiting.end(),
                           [](BinderNode* a, BinderNode* b) { return a->Level() < b->Level(); });
      BinderNode& node = **next;
      // Taken out before it refreshes, or Add would turn it away when it changes its own input.
      Remove(node);
      refreshing = &node;
      node.RefreshSafely();
      refreshing = nullptr;
    }
  }
};

[[maybe_unused]] static const bool kWavesRun = (BindableBase::onAllTold = &BinderWave::Run, true);

// The queue holds plain pointers, so a node must leave it before it dies.
BinderNode::~BinderNode() { BinderWave::Remove(*this); }

std::vector<const BindReference*> BinderNode::AllInputs() const {
  std::vector<const BindReference*> inputs;
  // Gives the start of the most derived object, from which the fields' addresses are worked out.
  void* self = dynamic_cast<void*>(const_cast<BinderNode*>(this));
  for (const FoundMember& field : ClassInfo::Fields(typeid(*this))) {
    const void* address = field.Address(self);
    if (field.member->field->type == typeid(BindReference)) {
      inputs.push_back(static_cast<const BindReference*>(address));
    } else if (field.member->field->type == typeid(std::vector<BindReference>)) {
      for (const BindReference& one : *static_cast<const std::vector<BindReference>*>(address)) {
        inputs.push_back(&one);
      }
    }
  }
  return inputs;
}

void BinderNode::OnEnable() {
  BaseHookRuns<BinderNode, "OnEnable">();
  ++BinderWave::graph;
  for (const BindReference* input : AllInputs()) {
    if (BindableBase* cell = input->Cell()) Listen(cell->Changed, &BinderNode::InputChanged);
  }
  RefreshSafely();
}

void BinderNode::InputChanged() { BinderWave::Add(*this); }

void BinderNode::RefreshSafely() {
  if (!ActiveAndEnabled()) return;
  Guarded([this] { return "Error in binder " + Name() + " [" + TypeName(typeid(*this)) + "]"; },
          [this] { Refresh(); });
}

int BinderNode::Level() {
  // Marked as done before the sources are asked, so a circle comes back to a stored level instead
  // of recursing without end.
  if (std::exchange(levelOf_, BinderWave::graph) == BinderWave::graph) return level_;
  level_ = 0;  // what a circle sees
  int level = 0;
  for (const BindReference* input : AllInputs()) {
    auto* source = dynamic_cast<BinderNode*>(input->Owner().get());
    if (source && source != this) level = std::max(level, source->Level() + 1);
  }
  return level_ = level;
}
