// What counts down above tiles: arrivals, what is going on there, and what will leave.
#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "enums/ArkStates.h"
#include "enums/BaseSubTypes.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "map/marches/Marches.h"
#include "map/signs/TileOverlay.h"
#include "model/bases/BaseState.h"
#include "model/player/Player.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "protocol/Map.h"
#include "ui/binding/TimerView.h"
#include "ui/formatting/TimeFormatting.h"

namespace {

class TileCountdown : public TileOverlay {
 public:
  Handle<Text> timerText;
  Handle<Image> icon;
  std::vector<Handle<Sprite>> icons;  // by what it counts down to

 protected:
  static TimeSpan Left(DateTime end) {
    return std::max(TimeSpan(), end - ServerTime::CurrentTime());
  }
  void ShowTime(TimeSpan left, bool leadingZeros) {
    timerText->text = TimeFormatting::LocaliseDuration(
        left, {.dynamic = true, .includeLeadingZeros = leadingZeros});
  }
};
MEMBERS(TileCountdown, timerText, icon, icons)

/// When the first of those arrives who head for the tile, and how many they are.
class ManoeuvreTimer : public TileCountdown {
 public:
  Handle<Text> numManoeuvresText;

  bool IsMeantFor(const ::Tile& tile) const override {
    return Marches::Instance && !Marches::Instance->HeadingFor(tile.Index()).empty();
  }

 protected:
  void Refresh() override {
    const std::span<const Manoeuvre> all = Marches::Instance->HeadingFor(Tile().Index());
    if (all.empty()) return;  // it goes as soon as it is its turn
    icon->sprite = icons.at(std::size_t(all.front().Type));
    ShowTime(Left(all.front().EndTime), false);
    numManoeuvresText->text = Format("({0})", all.size());
  }
};
MEMBERS(ManoeuvreTimer, numManoeuvresText)

struct TileEvent {
  TileTimer type = TileTimer::None;
  DateTime end;
};

TileEvent Until(TileTimer type, std::int64_t end) { return {type, TimeUtils::FromUnixTime(end)}; }

TileEvent EventOfBuilding(const ::Tile& tile, bool isMine) {
  if (!tile.TileBase) return {};
  const Server::BaseTileData& base = *tile.TileBase;
  const bool isHeldTower =
      tile.BuildingType == Entities::DebrisTower &&
      base.baseSubType == GameDefinitions::BaseSubTypeValues[BaseSubTypes::DebrisTowerHeld];
  if (isHeldTower) return Until(TileTimer::Capture, base.despawnTime);
  const Server::BaseCaptureTask* capture =
      PlayerState::me->GetBaseCaptureTask(base.baseId.value_or(""));
  if (capture && capture->endTime > 0) return Until(TileTimer::Capture, capture->endTime);
  if (!isMine) return {};
  if (tile.BuildingTimeEnd > 0) {
    return Until(tile.IsDemolishingBuilding ? TileTimer::Demolish : TileTimer::Build,
                 tile.BuildingTimeEnd);
  }
  const Ref<Base> ark = BaseState::Instance->GetBase(base.baseId.value_or(""));
  const bool isPreparing =
      ark && ark->IsArk() && ark->ArkState() == ArkStates::Preparing && ark->Task;
  return isPreparing ? Until(TileTimer::Ark, ark->Task->endTime) : TileEvent();
}

/// The player sees what happens to his own; allies of his, who captures their towers; everybody,
/// how long a debris tower will be held.
TileEvent EventOf(const ::Tile& tile) {
  const Ref<Player>& me = PlayerState::me;
  if (!me) return {};
  const bool isMine = tile.PlayerId == me->PlayerId;
  const bool maySee =
      tile.BuildingType == Entities::DebrisTower || isMine ||
      (tile.TileBase && tile.TileBase->playerId == me->PlayerId) ||
      (Base::CanAlliesSeeCaptureTimers(tile.BuildingType) && tile.alliedToLocalPlayer());
  if (!maySee) return {};
  const TileEvent building = EventOfBuilding(tile, isMine);
  if (building.type != TileTimer::None || !isMine) return building;
  if (tile.TeleportingFrom || tile.TeleportingTo) {
    return Until(TileTimer::Teleport, tile.TeleportTimeEnd);
  }
  return tile.IsBeingReleased ? Until(TileTimer::Release, tile.ReleaseTimeEnd) : TileEvent();
}

/// What is going on with a tile.
class MapEventTimer : public TileCountdown {
 public:
  bool IsMeantFor(const ::Tile& tile) const override {
    return EventOf(tile).type != TileTimer::None;
  }

 protected:
  void Refresh() override {
    const TileEvent event = EventOf(Tile());
    if (event.type == TileTimer::None) return;
    icon->sprite = icons.at(std::size_t(event.type));
    ShowTime(Left(event.end), true);
  }
};
MEMBERS(MapEventTimer)

/// When an objective will leave the map, shortly before it does. That of a tutorial stays as long
/// as the player needs it.
class ObjectiveDespawnTimer : public TileCountdown {
 public:
  bool IsMeantFor(const ::Tile& tile) const override {
    return tile.TileBase && tile.DespawnTimeEnd > 0 &&
           tile.BuildingType != Entities::FTUEDefenderCity;
  }

 protected:
  void Refresh() override {
    const TimeSpan left = Left(TimeUtils::FromUnixTime(Tile().DespawnTimeEnd));
    Show(int(left.TotalSeconds()) <
         GameDefinitions::GlobalSettingAsInt(GlobalSettings::ShowDespawnTimerThresholdSeconds));
    if (IsShown()) ShowTime(left, true);
  }
};
MEMBERS(ObjectiveDespawnTimer)

}  // namespace
