#pragma once

#include <string>
#include <tuple>

#include "engine/values/Event.h"
#include "engine/values/Handle.h"
#include "engine/values/Task.h"

template <class T>
class Bindable;
class SceneObject;
class Transform;

/// A part of a scene object that gives it behaviour. Scenes, clones and SceneObject::Add make them.
///
/// The engine calls the hooks in this order: OnCreate once, when the object is first active in the
/// hierarchy; OnEnable and OnDisable each time the component starts and stops being active and
/// enabled, inside the call that causes it; OnStart once, before the first OnUpdate and after all
/// components of the scene were created. An error in a hook is logged, and the frame goes on.
class Component : public Trackable {
 public:
  Component() = default;
  Component(const Component&) = delete;
  virtual ~Component() = default;

  SceneObject& Object() const;
  Transform& GetTransform() const;
  /// The object's name.
  const std::string& Name() const;

  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  /// Enabled, on an object that is active with all its ancestors.
  bool ActiveAndEnabled() const;

  /// Handles read as missing from here on. At the end of the frame the component is disabled, told
  /// and freed; these last hooks still find it and its object whole.
  void Destroy();
  bool Destroyed() const { return LifeIsOver(); }

  /// Runs a task up to its first wait, and goes on with it on later frames until it ends, is
  /// stopped, or the object is deactivated. An inactive object starts none.
  TaskHandle StartTask(Task task);
  void StopAllTasks();

  /// Runs OnPause, if the component has come to life.
  void RunPause(bool paused);

 protected:
  /// From here until the component is disabled, `operation` hears of every change of the cell, and
  /// at once of the present value. It may take the value. Of several cells it hears as one:
  /// `Listen(std::tie(state.Level, state.Name), &View::Refresh)`. For OnEnable: where that has just
  /// disabled the component, nothing is heard any more.
  template <class T, class Operation>
  void Listen(const Bindable<T>& cell, Operation operation) {
    Hear(cell, operation);
    if (listening_) Call(operation, cell);
  }
  template <class... Cells, class Operation>
  void Listen(std::tuple<Cells&...> cells, Operation operation) {
    std::apply([&](auto&... cell) { (Hear(cell, operation), ...); }, cells);
    if (listening_) Call(operation);
  }
  /// The same for an event, of which there is nothing to hear yet.
  template <class... Args, class Operation>
  void Listen(Event<Args...>& event, Operation operation) {
    if constexpr (std::is_member_function_pointer_v<Operation>) {
      event += {Listening(), Self(operation), operation};
    } else {
      event += {Listening(), std::move(operation)};
    }
  }

  /// Itself, as the class that has the operation.
  template <class C, class F>
  C* Self(F C::*) {
    return static_cast<C*>(this);
  }

  virtual void OnCreate() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}
  virtual void OnUpdate();
  virtual void OnLateUpdate();
  virtual void OnDisable() {}
  virtual void OnDestroy() {}
  /// The application goes to the background, or comes back.
  virtual void OnPause(bool) {}
  /// One of the component's properties has a new value.
  virtual void OnChanged(const void* /*property*/) {}

  /// Lower ones are created and stepped first where it matters; 0 for nearly all.
  virtual int Order() const { return 0; }

 private:
  friend class SceneObject;
  friend class ComponentSteps;
  friend class SceneCloner;
  friend class Scenes;
  friend class Transform;
  friend void TellChanged(Component& owner, const void* property);

  void RunCreate();
  void RunEnable();
  void RunDisable();
  void RunStart();
  void RunDestroy();

  /// What it listens to ends as well, while Trackable may let handles find it again.
  void EndLife();

  template <class Operation, class... Cells>
  void Call(Operation& operation, const Cells&... cells) {
    if constexpr (std::is_member_function_pointer_v<Operation>) {
      auto* self = Self(operation);
      if constexpr (std::is_invocable_v<Operation, decltype(self)>) {
        (self->*operation)();
      } else {
        (self->*operation)(cells.Value()...);
      }
    } else if constexpr (std::is_invocable_v<Operation>) {
      operation();
    } else {
      operation(cells.Value()...);
    }
  }
  template <class Operation>
  struct NeedsValue : std::bool_constant<!std::is_invocable_v<Operation>> {};
  template <class C, class F>
  struct NeedsValue<F C::*> : std::bool_constant<!std::is_invocable_v<F C::*, C*>> {};
  template <class T, class Operation>
  void Hear(const Bindable<T>& cell, Operation operation) {
    if constexpr (NeedsValue<Operation>::value) {
      // Another listener may have dropped the cell in the same moment.
      cell.Changed += {Listening(), [this, from = Handle(&cell), operation]() mutable {
                         if (from) Call(operation, *from);
                       }};
    } else {
      Listen(cell.Changed, std::move(operation));
    }
  }
  /// What listens until the component is disabled.
  const CountedPtr<Life>& Listening();
  void StopListening();

  SceneObject* object_ = nullptr;
  CountedPtr<Life> listening_;
  mutable Component* twin_ = nullptr;  // its copy, while it is being cloned
  bool enabled_ = true;
  bool created_ = false;
  bool running_ = false;  // between OnEnable and OnDisable
  bool started_ = false;
  bool doomed_ = false;                       // Destroy was called for it or its object
  bool stepped_ = false;                      // gets the per-frame hooks
  bool updates_ = true, lateUpdates_ = true;  // until the hook turns out not to be overridden
};
