#pragma once

#include "core/DictionaryWithDefault.h"
#include "engine/values/Ref.h"
#include "model/ServerStateBase.h"
#include "model/events/EventItem.h"

/// All events that the player can see: those that are coming, running or just over.
class EventState : public ServerStateBase<EventState> {
 public:
  /// By their ids.
  DictionaryWithDefault<std::string, Ref<EventItem>> Events;
  /// What ends first comes first.
  std::vector<Ref<EventItem>> EventsByTimeRemaining;

  /// The server has told of them in this session: one that is missing is over.
  bool AreTold = false;

  /// Events have come, changed or gone. Points and details are told by the event itself.
  static Global<Event<>> _eventsChanged;

  /// A running one: promoted ones come before others, then what ends first. None where none runs.
  Ref<EventItem> GetMostImportantEvent() const;
  int NumberOfEventsRunning() const;

 protected:
  void OnEnable() override;
  void ResetState() override;

 private:
  void OnUpdateEvents(const Server::UpdateEvents& update);
  void OnEventDetails(const Server::EventDetails& details);
  void UpdateEventParticipation(const Server::EventParticipation& participation);
  void SortEvents();
};
