#pragma once

#include "core/MonoSingleton.h"
#include "engine/language/Dictionary.h"
#include "engine/values/Event.h"
#include "engine/values/Ref.h"
#include "net/SessionEvents.h"

/// How far the client is with a part of the server's state.
enum class StateStatus {
  None,       // nothing is known
  Idle,       // up to date
  Requesting  // the server was asked
};

/// Base of the managers that hold what the server told of one feature, for as long as the session
/// lasts: `class QuestState : public ServerStateBase<QuestState>`.
template <class T>
class ServerStateBase : public MonoSingleton<T> {
 public:
  StateStatus Status() const { return status_; }
  bool IsUpToDate() const { return status_ == StateStatus::Idle; }

  /// Raised with every status that is set, also with the same one again.
  static inline Global<Event<StateStatus>> _onStatusChanged;

 protected:
  void OnCreate() override {
    BaseHookRuns<ServerStateBase, "OnCreate">();
    MonoSingleton<T>::OnCreate();
    SessionEvents::_onShutdown += {this, &ServerStateBase::OnShutdown};
  }

  void SetStatus(StateStatus status) {
    status_ = status;
    _onStatusChanged(status);
  }

  /// Takes over what a push tells of one of the state's items. One that is known stays the same
  /// object; a new one is made of the record, and of what its class wants besides.
  template <class Key, class Item, class Record, class... More>
  static Ref<Item> AddOrRefresh(Dictionary<Key, Ref<Item>>& items,
                                typename Dictionary<Key, Ref<Item>>::KeyView id,
                                const Record& record, const More&... more) {
    const Ref<Item>* known = items.Find(id);
    if (!known) return items.Add(id, New<Item>(record, more...));
    const Ref<Item> item = *known;
    item->Refresh(record);
    item->NetworkUpdateReceived();
    return item;
  }

  /// Forgets all that belongs to the session.
  virtual void ResetState() = 0;

 private:
  void OnShutdown() {
    SetStatus(StateStatus::None);
    ResetState();
  }

  StateStatus status_ = StateStatus::None;
};
