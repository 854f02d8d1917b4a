#pragma once

#include "core/MonoSingleton.h"
#include "views/toasts/ToastOverlay.h"

namespace Server {
struct Toast;
}

/// Shows the news of ToastSystem one after the other, on the overlay for their kind.
class ToastOverlayManager : public MonoSingleton<ToastOverlayManager> {
 public:
  Handle<ToastOverlay> BigToast, LittleToast;

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void OnToast(const Server::Toast& record);
  void OnCancelled(bool comesBack);
  Task Run();
};
