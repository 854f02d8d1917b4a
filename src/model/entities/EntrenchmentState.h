#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/language/DateTime.h"
#include "engine/objects/Bindable.h"
#include "model/ServerStateBase.h"
#include "protocol/Packet.h"

enum class EntrenchmentTypes : std::int32_t;

/// How the player keeps his city from being attacked for a while: entrenched by the day or at once,
/// or under a shield that begins when he says. The server plans and runs all of it, and `Player`
/// knows how far it is.
class EntrenchmentState : public ServerStateBase<EntrenchmentState> {
 public:
  enum class ShieldStart { Valid, TooEarly, InThePast };

  /// A request is on its way. Others are dropped meanwhile.
  Bindable<bool> IsBusy;

  /// Every day at the time of day of this moment.
  void ScheduleDaily(DateTime start);
  void RemoveDaily();
  /// Uses an item for it, or buys one. The player is asked before, with a warning where he would
  /// lose his shield.
  void EntrenchAtOnce(bool purchase);
  /// Ends the daily one for this time, or the one that was started at once, if the player is sure.
  void Cancel(bool daily);
  void ScheduleShield(Resources shield, DateTime start, bool completesTutorial);
  void CancelShield();

  /// What buying one entrenchment at once costs.
  static ResourceAmount PriceAtOnce();
  /// Until when the city would be safe if it were entrenched now. While it recovers from the last
  /// time, the end of that.
  static DateTime NextEndAtOnce();
  /// Entrenching the city now would reach into the shield that is planned, and so cancel it.
  static bool WouldCancelShield();
  /// A shield must be prepared before it starts.
  static ShieldStart CheckShieldStart(DateTime start);

 protected:
  void OnEnable() override;
  void ResetState() override {}

 private:
  /// `type` is what the request makes another plan for.
  void Send(Packet request, EntrenchmentTypes type);
};
