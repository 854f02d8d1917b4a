#pragma once

#include "engine/language/Dictionary.h"
#include "engine/values/Ref.h"
#include "model/ServerStateBase.h"
#include "model/bases/ArkMapMovement.h"

class Base;
namespace Server {
struct RegionResponse;
struct UpdateArkDeployment;
}  // namespace Server

/// The arks on the map: where they are being deployed, and those that move in sight.
class ArkMapState : public ServerStateBase<ArkMapState> {
 public:
  /// By the arks' ids; only this state changes them.
  Dictionary<std::string, Ref<ArkDeploymentInfo>> Deployments;
  Dictionary<std::string, Ref<ArkMapMovement>> Movements;

  static Global<Event<>> DeploymentStateChanged, MovementStateChanged;

  /// Sends an ark to land of the player, or home. `deployed` hears when the server has agreed.
  void RequestDeployArk(Base& ark, Vector2 destination, const Callback<void()>& deployed = {});
  /// Calls back one that is on its way out.
  void RequestCancelDeployment(Base& ark);
  /// Brings a returning ark home at once. `onRequest` hears when the request leaves.
  void RequestArkQuickReturn(Base& ark, Callback<void()> onRequest = {});

 protected:
  void OnEnable() override;
  void OnUpdate() override;
  void ResetState() override;

 private:
  void DeploymentReceived(const Server::UpdateArkDeployment& update);
  void RegionResponseReceived(const Server::RegionResponse& response);
  void ForgetOutdated(const Server::RegionResponse& response);
  void Add(const Server::ArkMapMovement& record);
};
