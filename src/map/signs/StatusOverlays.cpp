// What tells how a tile and its owner are: marks over what stands there, and small signs above it.
#include "assets/BindableAsset.h"
#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/assets/Sprite.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneEvent.h"
#include "enums/Entities.h"
#include "enums/Strings.h"
#include "enums/TileStates.h"
#include "map/land/MapView.h"
#include "map/marches/Marches.h"
#include "map/signs/TileOverlay.h"
#include "model/alliance/AllianceData.h"
#include "model/bases/BaseState.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "protocol/Map.h"
#include "texts/StringTable.h"

namespace {

bool IsMine(const ::Tile& tile) { return PlayerState::IsMe(tile.PlayerId); }

/// What stands there has its own; else they are the field's. Those of a monument are the business
/// of its alliance.
bool UsesBaseHitPoints(const ::Tile& tile) {
  // A base without an id counts as unknown, and the tile then falls back to the field's hit
  // points.
  const bool isKnown = tile.TileBase && !tile.TileBase->baseId.value_or("").empty();
  if (!isKnown || !Base::UseBaseHitPoints(tile.BuildingType, tile.BuildingSubType)) return false;
  return tile.BuildingType != Entities::Monument ||
         (PlayerState::me &&
          AllianceData::IsAllianceMember(PlayerState::me->AllianceId, tile.PlayerId));
}

::Tile::HitPoints HitPointsOf(const ::Tile& tile) {
  if (!UsesBaseHitPoints(tile)) return tile.GenerateFieldHP();
  const Ref<Base> base = tile.FindTileBase();
  // The estimate is rounded down, so 99.7 of 100 reads 99 and still counts as damaged.
  return {ToInt(std::floor(base->GetEstimatedHitpoints())), base->GetMaxHitpoints()};
}

// Full and negative amounts give false, and so does a total of 0, since nothing is both at least 0
// and below it: 0 of 500 is damaged, 500 of 500 and -1 of 500 are not. Refresh of the bar relies
// on this when it divides by the total.
bool IsDamaged(const ::Tile::HitPoints& hitPoints) {
  return hitPoints.now >= 0 && hitPoints.now < hitPoints.total;
}

// Shows how much is left of a damaged tile. Once all has recovered the bar hides itself, and it
// stays on the tile until the manager next asks IsMeantFor.
class HPBarOverlay : public TileOverlay {
 public:
  Bindable<float> Health;  // from 0 to 1
  Bindable<std::string> HealthAmount;

  bool IsMeantFor(const ::Tile& tile) const override {
    // Land that nobody holds gets no bar, unless a known base with hit points of its own stands
    // there.
    const bool isHeld = !tile.PlayerId.empty() || UsesBaseHitPoints(tile);
    return isHeld && IsDamaged(HitPointsOf(tile));
  }

 protected:
  /// They recover.
  void Refresh() override {
    const ::Tile::HitPoints hitPoints = HitPointsOf(Tile());
    // This comes before the comparison, so that a bar which is full again vanishes. While it is
    // hidden the exchange below is skipped, and shown_ keeps the amounts last written; the text is
    // only formatted again when they differ.
    Show(IsDamaged(hitPoints));
    if (!IsShown() || std::exchange(shown_, hitPoints) == hitPoints) return;
    // Without the casts the division would drop the fraction: 250 of 1000 has to give 0.25, not 0.
    Health = float(hitPoints.now) / float(hitPoints.total);
    HealthAmount = Format(StringTable::GetString(Strings::HP_BAR_AMOUNT_FORMAT), hitPoints.now,
                          hitPoints.total);
  }

 private:
  ::Tile::HitPoints shown_;
};
MEMBERS(HPBarOverlay, Health, HealthAmount)

/// On the player's own bases: how far he is safe there.
class EntrenchmentOverlay : public TileOverlay {
 public:
  Bindable<bool> IsEntrenched, IsShielded;
  BindableAsset<Sprite> ShieldIcon;

  bool IsMeantFor(const ::Tile& tile) const override {
    return Base::IsValidForEntrenchment(tile.BuildingType) && IsMine(tile);
  }

 protected:
  void Refresh() override {
    // IsMeantFor admits the player's own tiles alone, so his own record serves and no owner is
    // looked up.
    const Ref<Player>& owner = PlayerState::me;
    if (!owner) return;
    IsEntrenched = owner->IsEntrenched();
    // Entrenchment shows on each kind of base that IsMeantFor accepts, the shield on cities alone.
    IsShielded = owner->IsShielded() && Tile().BuildingType == Entities::City;
    ShieldIcon.SetCRC(
        owner->GetEntrenchmentResourceSpriteCRC(Player::EntrenchmentDisplayTypes::Shield));
  }
};
MEMBERS(EntrenchmentOverlay, IsEntrenched, IsShielded, ShieldIcon)

/// On cities: whether somebody holds the owner.
class SubjugationOverlay : public TileOverlay {
 public:
  Bindable<bool> IsSubjugated;

  // Whether the owner is held is left out here: the mark hangs there either way, and a change
  // needs just a Refresh that sets the binding.
  bool IsMeantFor(const ::Tile& tile) const override {
    return !tile.PlayerId.empty() && Base::CanShowSubjugationEffect(tile.BuildingType);
  }

 protected:
  void OnEnable() override {
    TileOverlay::OnEnable();
    // The owner may not be known yet when the tile gets its mark. Refresh then leaves it off, and
    // this event lets it look again.
    Listen(PlayerState::_onPlayersUpdated, &SubjugationOverlay::RefreshTile);
  }
  void Refresh() override {
    const Ref<Player> owner = PlayerState::GetPlayer(Tile().PlayerId, false);
    IsSubjugated = owner && owner->IsSubjugated();
  }
};
MEMBERS(SubjugationOverlay, IsSubjugated)

/// On frontier bases: how many objectives scouting may find around them.
class FrontierBaseOverlay : public TileOverlay {
 public:
  Bindable<int> SpawnCount;
  SceneEvent<> OnVirtualObjectiveRefresh;  // somebody has scouted from here

  bool IsMeantFor(const ::Tile& tile) const override {
    return tile.TileBase && tile.BuildingType == Entities::FrontierBase;
  }

 protected:
  void OnEnable() override {
    TileOverlay::OnEnable();
    // The predictions may arrive after the overlay is enabled, and until then Refresh finds no
    // entry and hides it.
    Listen(BaseState::_onFrontierBasePredictionsComplete, &FrontierBaseOverlay::RefreshTile);
    Listen(GameServer4X::_onVirtualObjectiveRefreshResponse,
           &FrontierBaseOverlay::OnVirtualObjectiveRefreshResponse);
  }
  void Refresh() override {
    const ProbableSpawnInfo* spawns = BaseState::Instance->ScoutableFrontierBases().Find(BaseId());
    SpawnCount = spawns ? spawns->SpawnCount : 0;
    // A base without an entry hides the sign, while an entry with a count of 0 still shows it.
    Show(bool(spawns));
  }

 private:
  /// Empty where the base has just gone.
  std::string BaseId() const { return Tile().TileBase ? Tile().TileBase->baseId.value_or("") : ""; }
  void OnVirtualObjectiveRefreshResponse(const Server::VirtualObjectiveRefreshResponse& response) {
    // Each enabled overlay of this kind hears the response, so it has to pick out its own base by
    // the id.
    if (response.baseId == BaseId()) OnVirtualObjectiveRefresh();
  }
};
MEMBERS(FrontierBaseOverlay, SpawnCount, OnVirtualObjectiveRefresh)

/// A city or a monument leaves it or comes there.
class TeleportMark : public TileOverlay {
 public:
  bool IsMeantFor(const ::Tile& tile) const override {
    return tile.TeleportingTo || tile.TeleportingFrom;
  }
};
MEMBERS(TeleportMark)

/// On a dark shrine that somebody holds: how he stands to the player.
class ShrineHolderMark : public TileOverlay {
 public:
  Bindable<Colour> HolderColour;

  // The holder is read from the base, not from the tile's own PlayerId, and Refresh must use the
  // same source.
  bool IsMeantFor(const ::Tile& tile) const override {
    return tile.BuildingType == Entities::DarkShrine && tile.TileBase &&
           !tile.TileBase->playerId.empty();
  }

 protected:
  void OnEnable() override {
    TileOverlay::OnEnable();
    Listen(PlayerState::_onPlayersUpdated, &ShrineHolderMark::RefreshTile);
  }
  void Refresh() override {
    // The base can go while the mark still hangs here. The colour then stays as it was.
    if (!Tile().TileBase) return;
    const Ref<TileStateDefinition>& side =
        GameDefinitions::TileStates[::Tile::CalculateTileRelationshipToLocal(
            Tile().TileBase->playerId)];
    // A relationship that has no definition gets the default colour.
    HolderColour = side ? side->color : Colour();
  }
};
MEMBERS(ShrineHolderMark, HolderColour)

/// Nobody may attack there.
class ProtectionIcon : public TileOverlay {
 public:
  // Either is enough: protection of the tile itself, or that of an owner who is new. An owner who
  // isn't known yet counts as not protected.
  bool IsMeantFor(const ::Tile& tile) const override {
    const Ref<Player> owner = PlayerState::GetPlayer(tile.PlayerId, false);
    return tile.IsProtected || (owner && owner->IsUnderNewPlayerProtection);
  }

 protected:
  void OnEnable() override {
    TileOverlay::OnEnable();
    Listen(PlayerState::_onPlayersUpdated, &ProtectionIcon::RefreshTile);
  }
  /// New players are protected for a while.
  void Refresh() override {
    // The icon doesn't hide itself when protection ends. It queues its tile, so that the manager's
    // SetUp asks IsMeantFor again and gives the icon back to the pool.
    if (!IsMeantFor(Tile())) MapView::Instance->QueueOverlays({Tile().X, Tile().Y});
  }
};
MEMBERS(ProtectionIcon)

/// The player's squads defend it.
class ReinforcedTile : public TileOverlay {
 public:
  bool IsMeantFor(const ::Tile& tile) const override {
    // Without a Marches instance no tile counts as reinforced.
    return Marches::Instance && Marches::Instance->IsReinforced(tile.Index());
  }
};
MEMBERS(ReinforcedTile)

}  // namespace
