// Pop-ups, and what the player did with them.
#include "world/game/Interstitials.h"

#include <algorithm>

#include "enums/InterstitialTypes.h"

static bool IsAdvertisement(InterstitialTypes type) {
  using enum InterstitialTypes;
  return type == AllianceAdvert || type == Broadcast || type == EventPromotion ||
         type == StorePromotion;
}

Interstitials::Interstitials(LocalWorld& world)
    : game_(world.game), all_(world.Read<Server::UpdateInterstitialState>("interstitials").added) {}

void Interstitials::Add(Server::Interstitial interstitial) {
  // The counter only rises, so an id isn't used again after its pop-up is gone.
  interstitial.id = "n" + std::to_string(++added_);
  all_.push_back(interstitial);
  game_.Tell(Server::UpdateInterstitialState{.added = {interstitial}});
}

void Interstitials::TellAll(PacketServer::Client& client) const {
  client.Push(Server::UpdateInterstitialState{.added = all_});
}

void Interstitials::RecordView(PacketServer::Client& client,
                               const Server::RecordInterstitialView& view) {
  const auto seen = std::ranges::find(all_, view.id, &Server::Interstitial::id);
  if (seen != all_.end()) {
    // An advertisement that is to resurface stays in the list, and no removal is sent, so TellAll
    // brings it again.
    if (view.resurface && IsAdvertisement(seen->type)) return;
    all_.erase(seen);
  }
  // This is sent for an unknown id as well, so the client can drop a pop-up that is no longer in
  // the list.
  client.Push(Server::UpdateInterstitialState{.removed = {view.id.value()}});
}

namespace {

const LocalWorld::Answers interstitials([](LocalWorld& world) {
  Interstitials& all = world.Shared<Interstitials>();
  // The callbacks refer to the shared object and not to a copy, so they see pop-ups that are added
  // later.
  world.initialState.push_back([&](auto& client) { all.TellAll(client); });
  world.game.On<Server::RecordInterstitialView>(
      [&](auto& client, const auto& view) { all.RecordView(client, view); });
});

}  // namespace
