#pragma once

#include "engine/language/Dictionary.h"
#include "model/ServerStateBase.h"
#include "model/bases/Base.h"
#include "model/map/Grid.h"

namespace Server {
struct CityUpdate;
struct DeleteBases;
struct RegionResponse;
struct UpdateBaseStates;
struct UpdateDetailedTileInfo;
}  // namespace Server

/// The city's defences, as the server told last.
struct CityInfo {
  std::int32_t CityHP = 0;
  std::int32_t CityFieldHPBoost = 0;
  DateTime LastCityHPUpdateTime;
};

/// How many objectives scouting may find, and where the map shows so.
struct ProbableSpawnInfo {
  Grid::Region Region;
  std::int32_t SpawnCount = 0;
};

/// The player's bases on the world map.
class BaseState : public ServerStateBase<BaseState> {
 public:
  enum class SquadSwapResult {
    Success,
    Squad1NotIdle,
    Squad2NotIdle,
    Squad1NoValidBase,
    Squad2NoValidBase,
    Base1TroopsExceedMax,
    Base2TroopsExceedMax
  };
  /// What counts of a squad when two change places.
  struct SquadPlace {
    std::string SquadId, BaseId;
    bool isIdle = false;
  };
  using Bases = Dictionary<std::string, Ref<Base>>;
  using Predictions = Dictionary<std::string, ProbableSpawnInfo>;

  /// The bases of a push are there.
  static Global<Event<const Server::UpdateBaseStates&>> _onUpdateBaseStates;
  static Global<Event<const Predictions&>> _onFrontierBasePredictionsComplete;

  /// None for an unknown id.
  Ref<Base> GetBase(std::string_view baseId) const;
  template <class Predicate>
  std::vector<Ref<Base>> GetBases(Predicate fits) const {
    std::vector<Ref<Base>> found;
    for (const auto& [id, base] : playerBases_) {
      if (fits(*base)) found.push_back(base);
    }
    return found;
  }
  /// The base that an entity of the city stands for.
  Ref<Base> GetBaseFromEntity(std::string_view entityId) const;
  const Bases& AllBases() const { return playerBases_; }
  /// None before the first push.
  const Ref<Base>& City() const { return city_; }
  const std::optional<::CityInfo>& CityInfo() const { return cityInfo_; }

  /// Those that are being built count.
  int GetAmountOfBaseType(Entities type) const;
  /// 0 for an unknown base.
  int CountMonstersInBase(std::string_view baseId, bool includeTroopsInProduction) const;
  /// Whether two squads may change places.
  SquadSwapResult IsValidSwap(const SquadPlace& squad1, const SquadPlace& squad2) const;
  static int CreationDateSort(const Ref<Base>& a, const Ref<Base>& b);

  /// What scouting around each frontier base may still find. Bases without a chance are left out.
  const Predictions& ScoutableFrontierBases() const { return predictions_; }
  /// Where an objective may appear around a place, as far as the map is known there.
  static std::vector<Ref<Tile>> GetSpawnableTiles(int searchRadius, Vector2 baseLocation);

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void ResetState() override;

 private:
  void LoadBaseState(const Server::UpdateBaseStates& update);
  void LoadBase(const Server::Base& record, int searchRadius);
  void DeleteBases(const Server::DeleteBases& update);
  void OnCityUpdate(const Server::CityUpdate& update);
  void OnMapResponse(const Server::RegionResponse& response);
  void OnUpdateDetailedTileInfo(const Server::UpdateDetailedTileInfo& update);

  /// Around a frontier base, how far what happens may matter to its prediction.
  static int SearchRadiusOfAll();
  bool ShouldRefreshPrediction(const Grid::Region& changed) const;
  void PredictScoutingResults(const Base& frontierBase);
  void RefreshScoutingPredictions();

  Bases playerBases_;
  Ref<Base> city_;
  std::optional<::CityInfo> cityInfo_;
  Dictionary<std::string, Grid::Region> frontierBases_;  // where a change may matter to them
  Predictions predictions_;
  bool isPredicted_ = false;
};
