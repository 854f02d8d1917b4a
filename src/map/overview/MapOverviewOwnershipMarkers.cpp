/*
 * Tints each cell of a region by who holds it. A change of region first paints what the cache
 * already knows, then asks the server for the missing chunks; responses fill the cache and paint
 * again. The number in question_ tells the callback of the latest request from those of older
 * ones.
 */
#include <array>

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/TileStates.h"
#include "map/overview/MapOverviewCache.h"
#include "map/overview/RegionPicture.h"
#include "model/player/PlayerState.h"
#include "net/GameServer4X.h"
#include "net/IfCutOff.h"
#include "protocol/Map.h"

namespace {

/// Who holds the land of a region, over its ground. It asks the server whenever it opens.
class MapOverviewOwnershipMarkers : public RegionPicture {
 public:
  /// So many cells each way; of more land it shows nothing.
  static constexpr int MaxSupportedRegionSize = 64;

  float opacity = 0.7f;
  Bindable<bool> IsWaiting;

 protected:
  void OnEnable() override {
    RegionPicture::OnEnable();
    owners_.Clear();
    Listen(GameServer4X::_mapOverviewResponse, &MapOverviewOwnershipMarkers::OnResponse);
    Listen(Region, &MapOverviewOwnershipMarkers::ShowRegion);
  }
  void OnDisable() override {
    // Outdates the request under way, so that its callback neither clears IsWaiting nor asks again
    // after closing.
    ++question_;
    RegionPicture::OnDisable();
  }

 private:
  bool IsValid() const {
    return Region->Width() <= MaxSupportedRegionSize && Region->Height() <= MaxSupportedRegionSize;
  }

  void ShowRegion() {
    Show();
    if (IsValid() && PlayerState::me) Ask();
  }

  void Ask() {
    // Counted even if nothing turns out to be missing. If the region changes while question 4 is
    // under way, this makes it 5, and the callback that holds 4 returns without touching
    // IsWaiting.
    ++question_;
    Server::MapOverviewRequest request;
    for (const IntVector2 chunk : owners_.MissingChunks(Region)) {
      request.chunkList.push_back({.x = chunk.x, .y = chunk.y});
    }
    IsWaiting = !request.chunkList.empty();
    if (!IsWaiting) return;
    GameServer4X::Send(request, {this, [this, question = question_](int messageId, int status) {
                                   if (question != question_) return;
                                   IsWaiting = false;
                                   // After a cut-off the chunks still missing are asked for again,
                                   // under a new number.
                                   if (IsCutOff(messageId, status)) Ask();
                                 }});
  }

  void OnResponse(const Server::MapOverviewResponse& response) {
    // Taken whichever question it answers: chunks of a region that the player has left still fill
    // the cache.
    for (const Server::MapChunkOverview& chunk : response.chunkData) owners_.Add(chunk);
    Show();
  }

  void Show() {
    if (!IsValid()) {
      texture = nullptr;
      return;
    }
    Begin();
    const std::array colours = Colours();
    for (int y = Region->yMin; y <= Region->yMax; ++y) {
      for (int x = Region->xMin; x <= Region->xMax; ++x) {
        Paint({x, y}, colours[std::size_t(owners_.At({x, y}))]);
      }
    }
  }

  /// By the kinds of owners.
  std::array<Colour8, 8> Colours() const {
    using enum TileStates;
    // The order is a contract with MapOverviewCache::At, whose result is the index into the
    // colours: 0 is clear, 1 is Enemy, 2 is Mine, and so on to 7.
    constexpr std::array kStates = {Enemy,       Mine,     AlliedPlayerMatch,    FreeAllyWhenVassal,
                                    MyConqueror, MyVassal, OtherConquerorsVassal};
    std::array<Colour8, 8> colours;
    colours.front() = {0, 0, 0, 0};
    std::ranges::transform(kStates, colours.begin() + 1, [this](TileStates state) {
      const Ref<TileStateDefinition>& definition = GameDefinitions::TileStates[state];
      Colour colour = definition ? definition->color : Colour{0, 0, 0, 0};
      // Scales the definition's own alpha: 0.5 at an opacity of 0.7 gives 0.35, and the ground
      // shows through.
      colour.a *= opacity;
      return Colour8(colour);
    });
    return colours;
  }

  MapOverviewCache owners_;
  int question_ = 0;  // the number of the last one
};
MEMBERS(MapOverviewOwnershipMarkers, opacity, IsWaiting)

}  // namespace
