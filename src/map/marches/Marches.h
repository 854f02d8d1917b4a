#pragma once

#include <span>

#include "core/MonoSingleton.h"
#include "engine/language/Dictionary.h"
#include "engine/values/Ref.h"
#include "map/marches/Manoeuvre.h"
#include "map/marches/SquadMovementView.h"

class ArkMovementView;
class Squad;
class SquadMovement;
enum class TileStates : std::int32_t;
struct ArkDeploymentInfo;

/// All that moves over the map, as the states tell it: squads, arks and their roads. It also knows
/// who heads for each tile.
///
/// It compares what the states tell with what is shown, so that nothing outlives its march,
/// whatever has happened while the map was closed.
class Marches : public MonoSingleton<Marches> {
 public:
  // Templates. The second is for squads of which the player may know more than their way.
  Handle<SquadMovementView> squadMovementPrefab, mobileSquadIcon;
  Handle<ArkMovementView> arkPrefab;
  Handle<DeploymentLine> deploymentLine;  ///< of arks
  /// Of the marches of the player and his allies against what appears only for a while.
  Colour virtualObjectiveMarchColour;

  /// The first to arrive comes first.
  std::span<const Manoeuvre> HeadingFor(std::int32_t tile) const;
  /// Squads of the player stand there to defend it.
  bool IsReinforced(std::int32_t tile) const;
  int Count() const { return int(shown_.size()); }

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  struct Marching {
    March march;
    Ref<Squad> squad;  // none where only its way is known
    Handle<SquadMovementView> view;
  };
  using ArkLine = std::pair<Ref<ArkDeploymentInfo>, Handle<DeploymentLine>>;

  void Gather();
  void GatherSquad(const Ref<Squad>& squad);
  void GatherMovement(const SquadMovement& movement);
  void GatherDeployment(const ArkDeploymentInfo& deployment);
  void Expect(const Manoeuvre& manoeuvre);
  void Add(const std::string& id, const March& march, const Ref<Squad>& squad = {});
  Colour ColourOf(Vector2 destination, TileStates side) const;
  void RemoveOthers();
  void ShowNew();
  void ShowArks();
  void ShowArkLines();
  void TellTiles();

  bool isOutdated_ = false, isComplete_ = true;
  DateTime nextArrival_;
  Dictionary<std::string, Marching> shown_;
  std::vector<std::string> wanted_;
  Dictionary<std::string, Handle<ArkMovementView>> arks_;
  Dictionary<std::string, ArkLine> arkLines_;
  std::vector<Manoeuvre> manoeuvres_, formerManoeuvres_;  // in order, as all of these
  std::vector<std::int32_t> reinforced_, formerlyReinforced_;
};
