/*
 * Turns what the server sends into toasts and hands them out one at a time. A toast moves from the
 * queue into the active slot in ProcessToastQueue and stays there until Finished, a clear or a
 * block empties it; as long as the slot is taken, nothing else is given out. Queue, slot and block
 * are one state that all callers share.
 */
#include "model/notifications/ToastSystem.h"

#include "definitions/GameDefinitions.h"
#include "definitions/NotificationDefinitions.h"
#include "enums/Resources.h"
#include "protocol/Toasts.h"

namespace {

struct State {
  std::deque<Ref<ToastMessage>> queue;
  Ref<ToastMessage> active;
  bool blocked = false;
};
Global<State> state;

}  // namespace

Global<Event<bool>> ToastSystem::Cancelled;

ToastMessage ToastMessage::Of(const Server::Toast& record) {
  ToastMessage toast{.Type = record.type};
  if (record.title) toast.Title = OptionallyLocalisedString(*record.title);
  if (record.message) toast.Message = OptionallyLocalisedString(*record.message);
  for (const Server::ResourceAmount& amount : record.resources) {
    if (amount.amount != 0) toast.Resources.push_back(amount);
  }
  if (record.bookmark) toast.LinkedBookmark = BookmarkData::Of(*record.bookmark);
  return toast;
}

bool ToastMessage::IsSmall() const {
  const auto definition = GameDefinitions::ToastDefinitions[Type];
  return definition && definition->smallToast;
}

std::vector<ResourceAmount> ToastMessage::ResourcesWithoutPower() const {
  std::vector<ResourceAmount> others;
  for (const ResourceAmount& one : Resources) {
    if (one.Amount != 0 && one.Type != Resources::Power) others.push_back(one);
  }
  return others;
}

int ToastMessage::PowerAmount() const {
  int power = 0;
  for (const ResourceAmount& one : Resources) {
    if (one.Amount != 0 && one.Type == Resources::Power) power = one.Amount;
  }
  return power;
}

Ref<ToastMessage> ToastSystem::QueueToast(ToastMessage toast) {
  state.queue.push_back(New<ToastMessage>(std::move(toast)));
  return state.queue.back();
}

void ToastSystem::ClearToastQueue() {
  state.queue.clear();
  // The slot is emptied before the event goes out, so a listener already finds no active toast.
  if (std::exchange(state.active, nullptr)) Cancelled(false);
}

void ToastSystem::BlockToastTriggering(bool block) {
  state.blocked = block;
  // Lifting the block shows nothing by itself: the next call of ProcessToastQueue does.
  if (!block || !state.active) return;
  const Ref<ToastMessage> shown = std::exchange(state.active, nullptr);
  // It joins at the back, so what was waiting already comes before it.
  if (!shown->WasSeen) state.queue.push_back(shown);
  Cancelled(!shown->WasSeen);
}

bool ToastSystem::CanToastsBeShown() { return !state.blocked; }

Ref<ToastMessage> ToastSystem::ProcessToastQueue() {
  if (state.blocked || state.active || state.queue.empty()) return nullptr;
  state.active = state.queue.front();
  state.queue.pop_front();
  return state.active;
}

void ToastSystem::Finished() { state.active = nullptr; }
