#pragma once

#include "city/alerts/CityMarker.h"
#include "engine/objects/SceneEvent.h"

/// Something in a building waits for the player, who taps the alert to have it at once. Then it
/// stays quiet for a while.
class BuildingAlert : public CityMarker {
 public:
  Bindable<bool> CanActivate;
  Bindable<bool> IsActivating;
  SceneEvent<> onTaken;        ///< the server has given it: for what flies and sounds then
  float hideAfterSeconds = 2;  ///< how long the player sees that

  /// False while there is nothing to do.
  bool Activate();

 protected:
  /// Whether something waits; what the alert shows of it is set here. Not asked while the player is
  /// busy with it.
  virtual bool IsReady() = 0;
  /// Ends with EndActivation.
  virtual void OnActivated() = 0;
  void EndActivation();
  /// The server has answered the request that gives it to the player: ends the activation.
  void OnAnswered(int status);

  void Refresh() override;
  void OnCooldownEnded() override { EndActivation(); }
  void OnDisable() override;

 private:
  void CloseMenu() const;
  Task EndSoon();
};
