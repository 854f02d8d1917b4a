// What players do with their accounts: registering, confirming the address, linking and removing.
#include "protocol/Account.h"
#include "protocol/Session.h"
#include "world/LocalWorld.h"
#include "world/game/LoginDevice.h"

namespace {

using Client = PacketServer::Client;
using Account = Authentication::Account;

// What the statuses of the answers mean.
constexpr int kDone = 0, kNoGuest = 3, kEmailTaken = 4;

int Register(LocalWorld& world, int number, const Server::UpgradeAccount& request) {
  std::optional<Account> account = world.authentication.Find(number);
  if (!account || (!account->email.empty() && account->isVerified)) return kNoGuest;
  const std::string email = request.email.value_or("");
  const bool isHis = email == account->email;  // which he has not confirmed yet
  if (email.empty() || (!isHis && world.authentication.IsTaken(email))) return kEmailTaken;
  account->email = email;
  account->password = request.password.value_or("");
  account->isVerified = false;
  world.authentication.Change(number, *account);
  return kDone;
}

/// Here the player has followed the link in the mail as soon as it is sent again.
void Verify(LocalWorld& world, Client& client) {
  std::optional<Account> account = world.authentication.Find(client.account);
  const bool isPending = account && !account->isVerified;
  client.Push(Server::ResendVerificationStatus{.status = isPending ? kDone : 2});
  if (!isPending) return;
  account->isVerified = true;
  world.authentication.Change(client.account, *account);
  client.Push(Server::AccountVerified{.email = account->email});
}

void Link(LocalWorld& world, Client& client, const Server::UpgradeToFacebookAccount& request) {
  if (std::optional<Account> account = world.authentication.Find(client.account)) {
    account->facebookId = request.userId.value_or("");
    world.authentication.Change(client.account, *account);
  }
  client.Push(Server::UpgradeToFacebookAccountStatus());
}

/// The next login on the device makes a new one, also where others have been guests there.
void Remove(LocalWorld& world, Client& client) {
  client.Push(Server::RemoveAccountStatus());
  const std::string& device = world.Shared<LoginDevice>().id;
  for (int number = 1; auto account = world.authentication.Find(number); ++number) {
    if (number == client.account) *account = {};
    if (account->device == device) account->device.clear();
    world.authentication.Change(number, *account);
  }
}

const LocalWorld::Answers account([](LocalWorld& world) {
  world.game.On<Server::UpgradeAccount>([&](Client& client, const Server::UpgradeAccount& request) {
    client.Push(Server::UpgradeAccountStatus{.status = Register(world, client.account, request)});
  });
  world.game.On<Server::ResendVerification>(
      [&](Client& client, const auto&) { Verify(world, client); });
  world.game.On<Server::UpgradeToFacebookAccount>(
      [&](Client& client, const auto& request) { Link(world, client, request); });
  world.game.On<Server::RemoveAccount>([&](Client& client, const auto&) { Remove(world, client); });
});

}  // namespace
