// What players do with their accounts. All of it succeeds.
#include "protocol/Account.h"
#include "world/LocalWorld.h"

namespace {

template <class Request, class Status>
void Succeed(PacketServer& game) {
  game.On<Request>([](PacketServer::Client& client, const auto&) { client.Push(Status()); });
}

const LocalWorld::Answers account([](LocalWorld& world) {
  Succeed<Server::UpgradeAccount, Server::UpgradeAccountStatus>(world.game);
  Succeed<Server::UpgradeToFacebookAccount, Server::UpgradeToFacebookAccountStatus>(world.game);
  Succeed<Server::ResendVerification, Server::ResendVerificationStatus>(world.game);
  Succeed<Server::RemoveAccount, Server::RemoveAccountStatus>(world.game);
});

}  // namespace
