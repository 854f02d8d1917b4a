#pragma once

#include <functional>
#include <type_traits>

#include "engine/input/PointerHandlers.h"

/// Takes pointer events to the components that handle them:
///
///   PointerEvents::Send(button, &PointerClickHandler::OnPointerClick, data);
///
/// An error in a handler is logged, and the others still get the event.
class PointerEvents {
 public:
  /// To all enabled components of the object that handle it. Says whether there was one.
  template <class Handler, class... Args>
  static bool Send(Handle<SceneObject> object, void (Handler::*event)(Args...),
                   std::type_identity_t<Args>... args) {
    bool handled = false;
    Visit(object, [&](Component& component) {
      auto* handler = dynamic_cast<Handler*>(&component);
      if (!handler) return;
      handled = true;
      (handler->*event)(args...);
    });
    return handled;
  }

  /// To the object or its nearest ancestor that handles it, which is the answer.
  template <class Handler, class... Args>
  static Handle<SceneObject> SendUp(Handle<SceneObject> object, void (Handler::*event)(Args...),
                                    std::type_identity_t<Args>... args) {
    Handle<SceneObject> handler = FindHandler<Handler>(object);
    Send(handler, event, args...);
    return handler;
  }

  /// The widget that the player sees at that point of the screen; CanvasRaycaster tells it.
  using ObjectAt = Handle<SceneObject> (*)(Vector2 screenPoint);
  static constinit ObjectAt topmostAt;

  /// The object or its nearest ancestor that handles such events.
  template <class Handler>
  static Handle<SceneObject> FindHandler(Handle<SceneObject> object) {
    for (SceneObject* at = object.get(); at; at = at->ParentObject()) {
      bool handles = false;
      Visit(*at, [&](Component& c) { handles |= dynamic_cast<Handler*>(&c) != nullptr; });
      if (handles) return at;
    }
    return {};
  }

 private:
  static void Visit(Handle<SceneObject> object, const std::function<void(Component&)>& send);
};
