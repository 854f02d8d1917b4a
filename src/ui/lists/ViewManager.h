#pragma once

#include <deque>

#include "core/MonoSingleton.h"
#include "engine/objects/Members.h"

/// A view that is costly to draw and waits for its turn; see ManagedItemView.
class ManagedView {
 public:
  virtual ~ManagedView() = default;

  /// It had to wait, and has been drawn since it got its item.
  Bindable<bool> ManagedItemRefreshed;

  virtual void RefreshImmediate() = 0;
  virtual Component& Self() = 0;
};

/// Lets views draw themselves, but only so many in each frame.
class ViewQueue {
 public:
  /// Those that are flushed together.
  enum class Group { None, Cards, Buildings };

  int maxOperations = 5;

  explicit ViewQueue(Group group);
  virtual ~ViewQueue();

  /// Draws the view at once if the frame still allows it, or else in one of the next, in the order
  /// in which they asked.
  virtual void AddToQueue(ManagedView& view);
  void RemoveFromQueue(ManagedView& view);
  /// Draws all that wait, before a page or an animation shows them.
  void FlushAll();
  static void FlushAll(Group group);

 protected:
  void EndFrame();

 private:
  void RefreshNext();

  static inline std::vector<ViewQueue*> all_;

  const Group group_;
  std::deque<Handle<ManagedView>> waiting_;
  int operations_ = 0;  // in this frame
};

/// The queue of one class of views. A scene holds it; without one, the views draw at once.
///
///   class CardViewManager : public ViewManager<CardViewManager, ViewQueue::Group::Cards> {};
template <class T, ViewQueue::Group group = ViewQueue::Group::None>
class ViewManager : public MonoSingleton<T>, public ViewQueue {
  TEMPLATE_MEMBERS(ViewManager, maxOperations)

 public:
  ViewManager() : ViewQueue(group) {}

  /// While it rests with its page it ends no frames: nobody would ever have his turn.
  void AddToQueue(ManagedView& view) override {
    this->ActiveAndEnabled() ? ViewQueue::AddToQueue(view) : view.RefreshImmediate();
  }

 protected:
  void OnLateUpdate() override { EndFrame(); }
};
