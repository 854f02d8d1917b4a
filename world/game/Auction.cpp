// The auction house. Nobody outbids the player, and somebody always buys what he sells.
#include <algorithm>

#include "enums/AuctionSortTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "protocol/Auction.h"
#include "protocol/Definitions.h"
#include "world/Pace.h"
#include "world/game/Cards.h"
#include "world/game/Gifts.h"
#include "world/game/Progress.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Search = Server::RequestAuctionSearch;

constexpr std::size_t kPageSize = 10;
constexpr std::int64_t kSaleTime = 3'600'000;

class AuctionHouse {
 public:
  explicit AuctionHouse(LocalWorld& world) : world_(world), cards_(world.Shared<Cards>()) {
    for (const auto& one : world.Read<Server::UpdateGameDefinitions>("definitions").rarities) {
      rarityIndex_[one.rarity] = one.rarityIndex;
    }
    for (Server::Auction& auction : world.Read<Server::AuctionResult>("auctions").auctions) {
      auction.startTime += LocalWorld::Now();  // the file counts from the world's beginning
      auction.endTime += LocalWorld::Now();
      Open({auction});
    }
  }

  void Find(Client& client, const Search& search) const {
    std::vector<const Sale*> found;
    for (const Sale& sale : all_) {
      if (Fits(sale, search)) found.push_back(&sale);
    }
    std::ranges::stable_sort(
        found, {}, [&](const Sale* sale) { return PlaceOf(sale->auction, search.sortCategory); });
    Server::AuctionResult page{.pageTotal =
                                   std::int32_t((found.size() + kPageSize - 1) / kPageSize)};
    for (std::size_t i = std::size_t(std::max(search.page, 0)) * kPageSize;
         i < found.size() && page.auctions.size() < kPageSize; ++i) {
      page.auctions.push_back(found[i]->auction);
    }
    client.Push(page);
  }

  void Sell(Client& client, const Server::RequestAuctionAdd& request) {
    const Server::Card card = cards_.At(request.cardId);
    const Server::MonsterDefinition& kind = cards_.DefinitionOf(card);
    if (request.reserve < 1 || !card.squadId.empty() || kind.nonAuctionable) Fail("not for sale");
    cards_.Remove(card.id);
    cards_.Push(client);
    world_.Shared<Progress>().Count(Stats::AuctionsStarted);
    const std::int64_t now = LocalWorld::Now();
    Open({.auction = {.id = "n" + std::to_string(++opened_),
                      .reserve = request.reserve,
                      .startTime = now,
                      .endTime = now + Pace::Of(kSaleTime),
                      .cardLevel = card.statLevel,
                      .cardId = kind.uniqueId,
                      .cardXp = card.statExperience},
          .card = card});
  }
  void Withdraw(Client& client, const Server::RequestAuctionRemove& request) {
    const Sale& sale = At(request.auctionId);
    if (!sale.card) Fail("is somebody else's");
    cards_.Add(*sale.card);
    cards_.Push(client);
    Close(sale);
  }

  /// Only what is more than the player's last bid is taken from him.
  void Bid(Client& client, const Server::RequestAuctionBid& request) {
    Sale& sale = At(request.auctionId);
    Server::Auction& auction = sale.auction;
    if (sale.card || request.bid < auction.reserve || request.bid <= auction.playerBid) {
      Fail("is not enough");
    }
    Pay(client, request.bid - auction.playerBid);
    if (auction.playerBid == 0) ++auction.bids;
    auction.playerBid = request.bid;
  }
  void BuyOut(Client& client, const Server::RequestAuctionBuyout& request) {
    const Sale& sale = At(request.auctionId);
    if (sale.card || !sale.auction.isBuyout) Fail("can't be bought");
    Pay(client, std::max(sale.auction.reserve - sale.auction.playerBid, 0));
    Win(sale);
    Close(sale);
  }

 private:
  struct Sale {
    Server::Auction auction;
    std::optional<Server::Card> card = {};  // of the player, where he sells it
  };
  [[noreturn]] static void Fail(const char* reason) { throw std::runtime_error(reason); }

  Sale* Find(const std::optional<std::string>& id) {
    const auto found = std::ranges::find(all_, id, [](const Sale& one) { return one.auction.id; });
    return found == all_.end() ? nullptr : &*found;
  }
  Sale& At(const std::optional<std::string>& id) {
    Sale* found = Find(id);
    return found ? *found : throw std::runtime_error("is over");
  }
  const Server::MonsterDefinition& KindOf(const Server::Auction& auction) const {
    return cards_.DefinitionOf(Server::Card{.cardId = std::int32_t(auction.cardId)});
  }

  bool Fits(const Sale& sale, const Search& search) const {
    const Server::Auction& auction = sale.auction;
    if (search.playersListings) return sale.card.has_value();
    if (search.playersBids) return auction.playerBid > 0;
    const Server::MonsterDefinition& kind = KindOf(auction);
    if (search.rarityFilter != Rarities() && kind.rarity != search.rarityFilter) return false;
    if (search.raceFilter != MonsterTypes() && kind.type != search.raceFilter) return false;
    const bool isAnyKind =
        !search.specific && search.monsterTypeFilters.empty() && search.skillTypeFilters.empty();
    return isAnyKind || std::ranges::count(search.monsterTypeFilters, kind.uniqueId) > 0 ||
           std::ranges::any_of(kind.skill, [&](Entities skill) {
             return std::ranges::count(search.skillTypeFilters, BattleSkills(skill)) > 0;
           });
  }
  /// What comes first is lowest.
  std::int64_t PlaceOf(const Server::Auction& auction, AuctionSortTypes by) const {
    using enum AuctionSortTypes;
    using Kind = Server::MonsterDefinition;
    static const std::map<AuctionSortTypes, std::int32_t Kind::*> stats = {
        {ATK, &Kind::statAttack}, {DEF, &Kind::statDefence}, {INT, &Kind::statIntelligence},
        {SPD, &Kind::statSpeed},  {Siege, &Kind::statSiege}, {Range, &Kind::statRange},
        {Cost, &Kind::statCost}};
    if (const auto stat = stats.find(by); stat != stats.end()) {
      return -(KindOf(auction).*stat->second);
    }
    if (by == ReserveAscending) return auction.reserve;
    if (by == ReserveDescending) return -auction.reserve;
    if (by == TimeDescending) return -auction.endTime;
    if (by == MonsterLevel) return -auction.cardLevel;
    if (by == SkillLevel) return auction.skills.empty() ? 0 : -auction.skills.front().level;
    if (by == Rarity) return -rarityIndex_.at(KindOf(auction).rarity);
    return by == Bids ? -auction.bids : auction.endTime;
  }

  void Pay(Client& client, std::int32_t price) {
    world_.Shared<Stock>().Pay({{.type = Resources::Silver, .amount = price}});
    world_.Shared<Stock>().Push(client);
  }

  void Open(Sale sale) {
    const std::string id = sale.auction.id.value();
    const std::int64_t left = sale.auction.endTime - LocalWorld::Now();
    all_.push_back(std::move(sale));
    world_.game.After(std::chrono::milliseconds(left), [this, id] {
      const Sale* over = Find(id);
      if (!over) return;
      if (over->card) {
        Send("GIFT_AUCTION_SOLD",
             {.contents = {{.type = Resources::Silver, .amount = over->auction.reserve}}});
      } else if (over->auction.playerBid > 0) {
        Win(*over);
      }
      Close(*over);
    });
  }
  void Close(const Sale& sale) { all_.erase(all_.begin() + (&sale - all_.data())); }

  /// The card comes as a gift.
  void Win(const Sale& sale) {
    world_.Shared<Progress>().Count(Stats::AuctionsWon);
    Send("GIFT_AUCTION_WON", {.cards = {MonsterTypes(sale.auction.cardId)}});
  }
  void Send(const char* text, Server::Gift gift) {
    gift.description = Server::OptionallyLocalisedString{.content = text, .inStringTable = true};
    world_.Shared<Gifts>().Add(std::move(gift));
  }

  LocalWorld& world_;
  Cards& cards_;
  std::map<Rarities, std::int32_t> rarityIndex_;
  std::vector<Sale> all_;
  int opened_ = 0;
};

const LocalWorld::Answers auctions([](LocalWorld& world) {
  const auto house = std::make_shared<AuctionHouse>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, house); };
  world.game.On<Search>([house](auto& client, const auto& search) { house->Find(client, search); });
  world.game.On<Server::RequestAuctionAdd>(answer(&AuctionHouse::Sell));
  world.game.On<Server::RequestAuctionRemove>(answer(&AuctionHouse::Withdraw));
  world.game.On<Server::RequestAuctionBid>(answer(&AuctionHouse::Bid));
  world.game.On<Server::RequestAuctionBuyout>(answer(&AuctionHouse::BuyOut));
});

}  // namespace
