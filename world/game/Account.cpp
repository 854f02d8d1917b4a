// What players do with their accounts: registering, confirming the address, linking and removing.
#include <algorithm>

#include "engine/language/CRCUtils.h"
#include "enums/Resources.h"
#include "enums/StoreBundles.h"
#include "protocol/Account.h"
#include "protocol/Definitions.h"
#include "protocol/Session.h"
#include "world/game/Gifts.h"
#include "world/game/LoginDevice.h"

namespace {

using Client = PacketServer::Client;
using Account = Authentication::Account;

// What the statuses of the answers mean.
constexpr int kDone = 0, kNoGuest = 3, kEmailTaken = 4;

bool IsRegistered(const Account& account) {
  return (!account.email.empty() && account.isVerified) || !account.facebookId.empty();
}

/// What the definitions promise for it comes when the account is registered in the first of its
/// ways, and never again.
void Change(LocalWorld& world, int number, const Account& account) {
  const bool isNew =
      !IsRegistered(world.authentication.Find(number).value()) && IsRegistered(account);
  world.authentication.Change(number, account);
  if (!isNew) return;
  constexpr auto kGift = StoreBundles(CRCUtils::GenerateInt("RegistrationGift"));
  const auto bundles = world.Read<Server::UpdateGameDefinitions>("definitions").storeBundles;
  const auto promised =
      std::ranges::find(bundles, kGift, &Server::StoreBundleDefinition::storeBundleId);
  if (promised == bundles.end()) return;
  Server::Gift gift{.description = Server::OptionallyLocalisedString{.content = "REGISTRATION_GIFT",
                                                                     .inStringTable = true}};
  for (std::size_t i = 0; i < promised->content.size(); ++i) {
    gift.contents.push_back(
        {.type = Resources(promised->content[i]), .amount = promised->quantity.at(i)});
  }
  world.Shared<Gifts>().Add(std::move(gift));
}

/// Whoever has not confirmed his address yet may have mistyped it.
int Register(LocalWorld& world, int number, const Server::UpgradeAccount& request) {
  std::optional<Account> account = world.authentication.Find(number);
  if (!account || (!account->email.empty() && account->isVerified)) return kNoGuest;
  const std::string email = request.email.value_or("");
  const bool isOwn = email == account->email;  // which he has not confirmed yet
  if (email.empty() || (!isOwn && world.authentication.IsTaken(email))) return kEmailTaken;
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
  Change(world, client.account, *account);
  client.Push(Server::AccountVerified{.email = account->email});
}

void Link(LocalWorld& world, Client& client, const Server::UpgradeToFacebookAccount& request) {
  if (std::optional<Account> account = world.authentication.Find(client.account)) {
    account->facebookId = request.userId.value_or("");
    Change(world, client.account, *account);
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
