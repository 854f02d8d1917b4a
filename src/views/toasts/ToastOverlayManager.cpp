/*
 * Puts the server's toasts into the queue of ToastSystem and shows them from there. Run is the
 * single loop that takes them out, one at a time, and OnCancelled replaces it by a fresh one.
 */
#include "views/toasts/ToastOverlayManager.h"

#include "engine/objects/Members.h"
#include "net/GameServer4X.h"
#include "net/SessionEvents.h"
#include "protocol/Toasts.h"
#include "ui/pages/GuiPageLoader.h"

MEMBERS(ToastOverlayManager, BigToast, LittleToast)

void ToastOverlayManager::OnCreate() {
  MonoSingleton::OnCreate();
  SessionEvents::_onShutdown += {this, [] { ToastSystem::ClearToastQueue(); }};
}

void ToastOverlayManager::OnEnable() {
  Listen(GameServer4X::_onToast, &ToastOverlayManager::OnToast);
  Listen(ToastSystem::Cancelled, &ToastOverlayManager::OnCancelled);
  Listen(GuiPageLoader::BlocksToasts, [](bool block) { ToastSystem::BlockToastTriggering(block); });
  StartTask(Run());
}

void ToastOverlayManager::OnToast(const Server::Toast& record) {
  ToastSystem::QueueToast(ToastMessage::Of(record));
}

Task ToastOverlayManager::Run() {
  while (true) {
    const Ref<ToastMessage> toast = ToastSystem::ProcessToastQueue();
    if (toast) {
      co_await Seconds(1);
      ToastOverlay& overlay = toast->IsSmall() ? *LittleToast : *BigToast;
      // The task belongs to the overlay, so stopping the manager's tasks alone would not end it.
      co_await Ended(overlay.StartTask(overlay.Display(toast)));
      ToastSystem::Finished();
    }
    co_await NextFrame();
  }
}

void ToastOverlayManager::OnCancelled(bool comesBack) {
  // The old loop ends before a new one starts, so two never take from the queue. Display is
  // stopped before Reset, or it could go on afterwards.
  StopAllTasks();
  for (const Handle<ToastOverlay>& overlay : {BigToast, LittleToast}) {
    overlay->StopAllTasks();
    overlay->Reset(comesBack);
  }
  StartTask(Run());
}
