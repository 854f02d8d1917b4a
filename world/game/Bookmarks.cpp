// What the player keeps, and the copies of parts of the map that he shows to others.
#include <map>
#include <stdexcept>

#include "protocol/Bookmarks.h"
#include "protocol/Map.h"
#include "protocol/Snapshots.h"
#include "world/LocalWorld.h"
#include "world/game/Land.h"
#include "world/game/Players.h"

namespace {

using Client = PacketServer::Client;

// Holds the bookmarks by id and the map copies by hash, both in memory. A change to a bookmark is
// answered with that bookmark alone, while SendAll gives a client the whole list at first. Copies
// of the map are added and never changed or removed, and the hashes depend on that.
class Bookmarks {
 public:
  explicit Bookmarks(LocalWorld& world)
      : land_(world.Shared<Land>()), me_(world.Shared<Players>().Me().playerId) {
    for (auto& bookmark : world.Read<Server::UpdateBookmarkState>("bookmarks").bookmarks) {
      all_[bookmark.bookmarkId.value()] = bookmark;
    }
  }

  void SendAll(Client& client) const {
    Server::UpdateBookmarkState state;
    for (const auto& [id, bookmark] : all_) state.bookmarks.push_back(bookmark);
    client.Push(state);
  }
  void Add(Client& client, const Server::RequestAddBookmark& request) {
    // Counts up and never goes back, so the id of a removed bookmark is not given out again.
    const std::string id = "n" + std::to_string(++made_);
    all_[id] = {.playerId = me_,
                .bookmarkId = id,
                .bookmarkName = request.bookmarkName,
                .type = request.type,
                .data = request.data};
    client.Push(Server::UpdateBookmarkState{.bookmarks = {all_[id]}});
  }
  void Rename(Client& client, const Server::SetBookmarkName& request) {
    // Throws for an unknown id, so that renaming can't create a bookmark.
    Server::Bookmark& bookmark = all_.at(request.bookmarkId.value());
    bookmark.bookmarkName = request.bookmarkName;
    client.Push(Server::UpdateBookmarkState{.bookmarks = {bookmark}});
  }
  void Remove(Client& client, const Server::RequestRemoveBookmark& request) {
    // Erasing an id that is not there does nothing, and the client is told that it is gone all the
    // same.
    all_.erase(request.bookmarkId.value());
    client.Push(Server::UpdateBookmarkState{.removedBookmarks = {*request.bookmarkId}});
  }

  void TakeSnapshot(Client& client, const Server::SnapshotRegion& request) {
    // Both ends belong to the region, so a difference of 100 still allows 101 tiles each way.
    if (request.xMax - request.xMin > 100 || request.yMax - request.yMin > 100) {
      throw std::invalid_argument("too much of the map");
    }
    // The number of copies so far makes the name: "region0", then "region1". It stays unique as
    // long as none are removed.
    const std::string hash = "region" + std::to_string(snapshots_.size());
    // Takes over what the land says of its region, then narrows the bounds to those asked for.
    Server::MapDataRegion& copy = snapshots_[hash] = land_.Region();
    copy.xMin = request.xMin;
    copy.yMin = request.yMin;
    copy.xMax = request.xMax;
    copy.yMax = request.yMax;
    // Row by row, with x running fastest.
    for (int y = copy.yMin; y <= copy.yMax; ++y) {
      for (int x = copy.xMin; x <= copy.xMax; ++x) copy.fullTiles.push_back(land_.Look({x, y}));
    }
    client.Push(Server::SnapshotRegionResult{.regionSnapshotHash = hash});
  }
  void ShowSnapshot(Client& client, const Server::RequestRegionSnapshot& request) {
    // An unknown hash throws and gets no empty region.
    client.Push(Server::RequestRegionSnapshotResult{
        .mapRegion = snapshots_.at(request.snapshotHash.value())});
  }

 private:
  const Land& land_;
  const std::string me_;
  std::map<std::string, Server::Bookmark> all_;
  std::map<std::string, Server::MapDataRegion> snapshots_;
  int made_ = 0;
};

const LocalWorld::Answers answers([](LocalWorld& world) {
  // Shared by all the handlers, each of which keeps it alive.
  const auto bookmarks = std::make_shared<Bookmarks>(world);
  world.initialState.push_back(std::bind_front(&Bookmarks::SendAll, bookmarks));
  auto answer = [&](auto operation) { return std::bind_front(operation, bookmarks); };
  world.game.On<Server::RequestAddBookmark>(answer(&Bookmarks::Add));
  world.game.On<Server::SetBookmarkName>(answer(&Bookmarks::Rename));
  world.game.On<Server::RequestRemoveBookmark>(answer(&Bookmarks::Remove));
  world.game.On<Server::SnapshotRegion>(answer(&Bookmarks::TakeSnapshot));
  world.game.On<Server::RequestRegionSnapshot>(answer(&Bookmarks::ShowSnapshot));
});

}  // namespace
