/*
 * Holds the player's bases by server id and keeps them in step with the server. Updates either
 * replace the whole set or merge into it, and _onUpdateBaseStates tells listeners once the records
 * are in place. The city and the regions around frontier bases are kept beside the main dictionary
 * and are set by the same loading step. Lookups, counts and the check of squad swaps all read from
 * these records.
 */
#include "model/bases/BaseState.h"

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/Collation.h"
#include "engine/objects/Members.h"
#include "enums/Entities.h"
#include "enums/PrerequisiteTypes.h"
#include "model/StateFacts.h"
#include "model/map/MapData.h"
#include "model/player/PrerequisiteProgress.h"
#include "net/GameServer4X.h"
#include "protocol/Bases.h"
#include "protocol/Map.h"

MEMBERS(BaseState)

Global<Event<const Server::UpdateBaseStates&>> BaseState::_onUpdateBaseStates;
Global<Event<const BaseState::Predictions&>> BaseState::_onFrontierBasePredictionsComplete;

void BaseState::OnCreate() {
  ServerStateBase::OnCreate();
  PrerequisiteProgress::Counts.Set(
      PrerequisiteTypes::BaseLevel,
      {this, [this](const Prerequisite& needed) {
         // Counted anew at each request. The level needed is at least 1, so a base at level 0 does
         // not count even if the prerequisite names level 0.
         return int(std::ranges::count_if(playerBases_, [&](const auto& entry) {
           const Base& base = *entry.value;
           return base.Type == needed.entityType && base.UpgradeLevel >= std::max(needed.level, 1);
         }));
       }});
}

void BaseState::OnEnable() {
  Listen(GameServer4X::_onUpdateBaseStates, &BaseState::LoadBaseState);
  Listen(GameServer4X::_onDeleteBases, &BaseState::DeleteBases);
  Listen(GameServer4X::_onCityUpdate, &BaseState::OnCityUpdate);
  Listen(GameServer4X::_onVirtualObjectiveRefreshResponse, &BaseState::RefreshScoutingPredictions);
  Listen(GameServer4X::_onUpdateDetailedTileInfo, &BaseState::OnUpdateDetailedTileInfo);
  Listen(MapData::onMapResponse, &BaseState::OnMapResponse);
}

void BaseState::ResetState() {
  playerBases_.Clear();
  frontierBases_.Clear();
  city_ = nullptr;
  cityInfo_.reset();
  predictions_.Clear();
  isPredicted_ = false;
}

// A full refresh drops all bases first, so those the server no longer lists disappear; a partial
// one leaves the unnamed ones alone. Status and event come last, so listeners find every record
// loaded.
void BaseState::LoadBaseState(const Server::UpdateBaseStates& update) {
  if (update.refreshAll) {
    playerBases_.Clear();
    frontierBases_.Clear();
    city_ = nullptr;
  }
  const int searchRadius = SearchRadiusOfAll();
  for (const Server::Base& record : update.bases) LoadBase(record, searchRadius);
  SetStatus(StateStatus::Idle);
  _onUpdateBaseStates(update);
}

// A known base is updated in place, so references held elsewhere see the new values. Only an
// unknown id creates an object.
void BaseState::LoadBase(const Server::Base& record, int searchRadius) {
  Ref<Base> base = GetBase(record.baseId);
  if (base) {
    base->LoadFromDefinition(record);
  } else {
    base = New<Base>(record);
    playerBases_[record.baseId] = base;
  }
  if (base->Type == Entities::FrontierBase) {  // by now: it begins as a scaffold
    frontierBases_[record.baseId] = Grid::Region::Around(base->Location, searchRadius);
  }
  if (base->IsCity()) city_ = base;
  base->NetworkUpdateReceived();
}

void BaseState::DeleteBases(const Server::DeleteBases& update) {
  for (const std::string& id : update.baseIds) {
    playerBases_.Remove(id);
    frontierBases_.Remove(id);
  }
  // Sends an update without records: listeners have to look at the state itself to learn what is
  // gone.
  _onUpdateBaseStates({});
}

// Replaces the city's hit points together with their time and field boost, as they belong to one
// moment. The city's Base is not touched.
void BaseState::OnCityUpdate(const Server::CityUpdate& update) {
  cityInfo_ = ::CityInfo{.CityHP = update.hitPoints,
                         .CityFieldHPBoost = update.fieldHPBoost,
                         .LastCityHPUpdateTime = TimeUtils::FromUnixTime(update.lastUpdateTime)};
}

Ref<Base> BaseState::GetBase(std::string_view baseId) const {
  const Ref<Base>* base = playerBases_.Find(baseId);
  return base ? *base : nullptr;
}

// Searches all bases in turn. Needs an id that is not empty, since bases without an entity hold an
// empty one.
Ref<Base> BaseState::GetBaseFromEntity(std::string_view entityId) const {
  for (const auto& [id, base] : playerBases_) {
    if (base->EntityId == entityId) return base;
  }
  return {};
}

// Includes those under construction; a base that matches by both type and scaffolding still counts
// once.
int BaseState::GetAmountOfBaseType(Entities type) const {
  return int(std::ranges::count_if(playerBases_, [&](const auto& entry) {
    return entry.value->Type == type || entry.value->scaffoldingType == type;
  }));
}

int BaseState::CountMonstersInBase(std::string_view baseId, bool includeTroopsInProduction) const {
  const Ref<Base> base = GetBase(baseId);
  if (!base) return 0;
  const StateFacts::Troops troops = base->GetTroops();
  return troops.count + (includeTroopsInProduction ? troops.inProduction : 0);
}

// Reports the first obstacle found. Within one base a swap changes no totals, so it needs no
// lookup or room. Otherwise each base is tested with the other's squad in place of its own, and
// both must have room.
BaseState::SquadSwapResult BaseState::IsValidSwap(const SquadPlace& squad1,
                                                  const SquadPlace& squad2) const {
  using enum SquadSwapResult;
  if (!squad1.isIdle) return Squad1NotIdle;
  if (!squad2.isIdle) return Squad2NotIdle;
  if (squad1.BaseId == squad2.BaseId) return Success;
  const Ref<Base> base1 = GetBase(squad1.BaseId), base2 = GetBase(squad2.BaseId);
  if (!base1) return Squad1NoValidBase;
  if (!base2) return Squad2NoValidBase;
  if (!base1->CanFitSquad(squad2.SquadId, squad1.SquadId)) return Base1TroopsExceedMax;
  if (!base2->CanFitSquad(squad1.SquadId, squad2.SquadId)) return Base2TroopsExceedMax;
  return Success;
}

// Orders by server id, with no date involved; the numbers that GetArkIndex gives to arks rest on
// this order.
int BaseState::CreationDateSort(const Ref<Base>& a, const Ref<Base>& b) {
  return Collate(a->ServerId, b->ServerId);
}
