#pragma once

#include "engine/objects/Component.h"

enum class Entities : std::int32_t;

/// A step of a tutorial's phase that the server does: while the object is active it waits for a
/// message of its kind, which counts as the step or ends the phase.
class FTUEWaitOnServer : public Component {
 public:
  enum class MessageType {
    PlayerUpdated,
    CardsDrawn,
    UnitCreated,
    PlayerReports,
    BattleResult,
    InventoryUpdated,
    EntityUpdated,
    InitialData,
    MapDataUpdated
  };
  enum class TimeoutResponse { ResetPhase, MoveToNextStep };

  MessageType messageType{};
  Entities observedEntity{};  ///< for EntityUpdated
  bool markPhaseAsCompleted = false;
  float timeout = 30;  ///< in seconds
  TimeoutResponse timeoutResponse{};

 protected:
  void OnEnable() override;

 private:
  void ListenForMessage();
  void OnServerMessage();
  Task CheckForTimeout();
};
