// Pop-ups: each shows once, unless the client says that it may come back.
#include "world/game/Interstitials.h"

Interstitials::Interstitials(LocalWorld& world)
    : game_(world.game), all_(world.Read<Server::UpdateInterstitialState>("interstitials").added) {}

void Interstitials::Add(Server::Interstitial interstitial) {
  interstitial.id = "n" + std::to_string(++added_);
  all_.push_back(interstitial);
  game_.Tell(Server::UpdateInterstitialState{.added = {interstitial}});
}

void Interstitials::TellAll(PacketServer::Client& client) const {
  client.Push(Server::UpdateInterstitialState{.added = all_});
}

void Interstitials::RecordView(PacketServer::Client& client,
                               const Server::RecordInterstitialView& view) {
  if (view.resurface) return;
  std::erase_if(all_, [&](const Server::Interstitial& one) { return one.id == view.id; });
  client.Push(Server::UpdateInterstitialState{.removed = {view.id.value()}});
}

namespace {

const LocalWorld::Answers interstitials([](LocalWorld& world) {
  Interstitials& all = world.Shared<Interstitials>();
  world.initialState.push_back([&](auto& client) { all.TellAll(client); });
  world.game.On<Server::RecordInterstitialView>(
      [&](auto& client, const auto& view) { all.RecordView(client, view); });
});

}  // namespace
