// Gifts: their contents are the player's once he claims them.
#include "world/game/Gifts.h"

#include "world/game/Cards.h"
#include "world/game/Stock.h"

Gifts::Gifts(LocalWorld& world) : world_(world) {
  for (Server::Gift& gift : world.Read<Server::UpdateGiftState>("gifts").giftsAdded) {
    gift.sentTime += LocalWorld::Now();  // the file counts from the world's beginning
    // 0 means that it never expires, so it must not be moved along with the others.
    if (gift.expiryTime != 0) gift.expiryTime += LocalWorld::Now();
    all_[gift.id.value()] = std::move(gift);
  }
}

void Gifts::Add(Server::Gift gift, std::vector<Server::Card> cards) {
  gift.id = "n" + std::to_string(++added_);
  gift.sentTime = LocalWorld::Now();
  all_[*gift.id] = gift;
  // Kept apart from the gift, which itself names only the kinds of its cards.
  cards_[*gift.id] = std::move(cards);
  world_.game.Tell(Server::UpdateGiftState{.giftsAdded = {gift}});
}

void Gifts::TellAll(PacketServer::Client& client) const {
  Server::UpdateGiftState update;
  for (const auto& [id, gift] : all_) update.giftsAdded.push_back(gift);
  client.Push(update);
}

void Gifts::Claim(PacketServer::Client& client, const Server::ClaimGift& request) {
  // A copy, because the id is still needed after the gift is erased. `at` throws for an unknown
  // gift and for one already claimed, so nothing is given twice.
  const Server::Gift gift = all_.at(request.giftId.value_or(""));
  // Checked before anything is given, so a refused claim changes nothing.
  if (gift.expiryTime != 0 && gift.expiryTime <= LocalWorld::Now()) {
    throw std::runtime_error("is too old");
  }
  world_.Shared<Stock>().Give(gift.contents);
  world_.Shared<Stock>().Push(client);
  Cards& cards = world_.Shared<Cards>();
  // Takes the cards out and leaves an empty list. Gifts from the file have none here, and `[]`
  // then makes an empty list for them.
  std::vector<Server::Card> given = std::exchange(cards_[*gift.id], {});
  // Only the missing ones are made: with three kinds and one card given, the loop adds fresh ones
  // for the second and third.
  for (std::size_t i = given.size(); i < gift.cards.size(); ++i) {
    given.push_back(Cards::Fresh(Monsters(gift.cards[i])));
  }
  for (Server::Card& card : given) cards.Add(std::move(card));
  cards.Push(client);
  all_.erase(*gift.id);
  client.Push(Server::UpdateGiftState{.giftsRemoved = {*gift.id}});
}

void Gifts::RemoveExpired(PacketServer::Client& client, const Server::RemoveExpiredGifts&) {
  Server::UpdateGiftState update;
  std::erase_if(all_, [&](const auto& entry) {
    const std::int64_t expiry = entry.second.expiryTime;
    const bool isOver = expiry != 0 && expiry <= LocalWorld::Now();
    // Noted before the entry goes, since the client needs the ids to remove the same gifts.
    if (isOver) update.giftsRemoved.push_back(entry.first);
    return isOver;
  });
  client.Push(update);
}

namespace {

const LocalWorld::Answers gifts([](LocalWorld& world) {
  Gifts& gifts = world.Shared<Gifts>();
  world.initialState.push_back([&](auto& client) { gifts.TellAll(client); });
  world.game.On<Server::ClaimGift>(
      [&](auto& client, const auto& request) { gifts.Claim(client, request); });
  world.game.On<Server::RemoveExpiredGifts>(
      [&](auto& client, const auto& request) { gifts.RemoveExpired(client, request); });
});

}  // namespace
