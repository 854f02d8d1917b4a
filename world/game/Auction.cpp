// The auction house. Who has bid before the player outbids him once, and somebody always buys what
// he sells.
#include <algorithm>

#include "enums/AuctionSortTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/NotificationTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "protocol/Auction.h"
#include "protocol/Definitions.h"
#include "protocol/Toasts.h"
#include "world/Pace.h"
#include "world/game/Cards.h"
#include "world/game/GameSettings.h"
#include "world/game/Gifts.h"
#include "world/game/Progress.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Search = Server::RequestAuctionSearch;

// Milliseconds, like the other times here: one hour for a sale and one minute until a rival
// answers, both before Pace::Of adjusts them.
constexpr std::int64_t kSaleTime = 3'600'000;
constexpr std::int64_t kTimeToOutbid = 60'000;

// Keeps the sales in one vector, both those of others and those of the player, and moves them
// along by delayed calls. Open stores a sale and schedules its End; a bid may schedule Outbid in
// between. Whatever ends a sale has to go through Close. Since the vector moves its elements when
// it grows or shrinks, a reference to a sale holds only until the next Open or Close, and delayed
// calls keep the id instead.
class AuctionHouse {
 public:
  explicit AuctionHouse(LocalWorld& world)
      : world_(world), cards_(world.Shared<Cards>()), settings_(world.Shared<GameSettings>()) {
    for (const auto& one : world.Read<Server::UpdateGameDefinitions>("definitions").rarities) {
      rarityIndex_[one.rarity] = one.rarityIndex;
    }
    for (Server::Auction& auction : world.Read<Server::AuctionResult>("auctions").auctions) {
      auction.startTime += LocalWorld::Now();  // the file counts from the world's beginning
      auction.endTime += LocalWorld::Now();
      // Bids that are there from the start stand for one rival, who will answer the player's first
      // bid.
      Open({.auction = auction, .hasRival = auction.bids > 0});
    }
  }

  // Collects pointers to the sales that fit, sorts them and copies out one page. The pointers hold
  // because nothing is opened or closed meanwhile.
  void Find(Client& client, const Search& search) const {
    std::vector<const Sale*> found;
    for (const Sale& sale : all_) {
      if (Fits(sale, search)) found.push_back(&sale);
    }
    // Being stable, it leaves sales of equal place in the order in which they were opened.
    std::ranges::stable_sort(
        found, {}, [&](const Sale* sale) { return PlaceOf(sale->auction, search.sortCategory); });
    const auto pageSize = std::size_t(settings_[GlobalSettings::AuctionResultsPerPage]);
    // Rounds up: 21 sales at 10 to a page make 3 pages, and none make 0.
    Server::AuctionResult page{.pageTotal = std::int32_t((found.size() + pageSize - 1) / pageSize)};
    // A negative page number counts as the first page. One past the end gives an empty page that
    // still tells the total.
    for (std::size_t i = std::size_t(std::max(search.page, 0)) * pageSize;
         i < found.size() && page.auctions.size() < pageSize; ++i) {
      page.auctions.push_back(found[i]->auction);
    }
    client.Push(page);
  }

  // All checks come before the card is taken, so a refused request leaves the player's cards as
  // they were.
  void Sell(Client& client, const Server::RequestAuctionAdd& request) {
    // A copy, because the card is still needed after Remove has taken it from the player.
    const Server::Card card = cards_.At(request.cardId);
    const Server::MonsterDefinition& kind = cards_.DefinitionOf(card);
    if (!card.squadId.empty() || kind.nonAuctionable) Fail("not for sale");
    if (request.reserve < settings_[GlobalSettings::AuctionMinReserve] ||
        request.reserve > settings_[GlobalSettings::AuctionMaxReserve]) {
      Fail("has no such price");
    }
    cards_.Remove(card.id);
    cards_.Push(client);
    world_.Shared<Progress>().Count(Stats::AuctionsStarted);
    const std::int64_t now = LocalWorld::Now();
    // The auction shows the kind, level and skills to the client, while the card itself stays in
    // the sale so that Withdraw can give it back.
    Open({.auction = {.id = "n" + std::to_string(++opened_),
                      .reserve = request.reserve,
                      .startTime = now,
                      .endTime = now + Pace::Of(kSaleTime),
                      .cardLevel = card.statLevel,
                      .cardId = kind.uniqueId,
                      .cardXp = card.statExperience,
                      .skills = cards_.SkillsOf(card)},
          .card = card});
  }
  void Withdraw(Client& client, const Server::RequestAuctionRemove& request) {
    const Sale& sale = At(request.auctionId);
    if (!sale.card) Fail("is somebody else's");
    // The card lives inside the sale, so it has to be handed back before Close erases it.
    cards_.Add(*sale.card);
    cards_.Push(client);
    Close(sale);
  }

  /// Only what is more than the player's last bid is taken from him.
  void Bid(Client& client, const Server::RequestAuctionBid& request) {
    // The sale changes only after Pay has returned, so an exception from there leaves the old bid
    // standing.
    Sale& sale = At(request.auctionId);
    Server::Auction& auction = sale.auction;
    if (sale.card || request.bid < auction.reserve || request.bid <= auction.playerBid) {
      Fail("is not enough");
    }
    // After a bid of 100, one of 150 costs another 50.
    Pay(client, request.bid - auction.playerBid);
    // Counts the player once, however often he raises his bid.
    if (auction.playerBid == 0) ++auction.bids;
    auction.playerBid = request.bid;
    // The rival is used up by the first bid that meets him, so later bids schedule nothing and
    // can't be outbid.
    if (!std::exchange(sale.hasRival, false)) return;
    After(Pace::Of(kTimeToOutbid), *auction.id, &AuctionHouse::Outbid);
  }
  void BuyOut(Client& client, const Server::RequestAuctionBuyout& request) {
    const Sale& sale = At(request.auctionId);
    if (sale.card || !sale.auction.isBuyout) Fail("can't be bought");
    // What the player has bid already counts towards the price: at 400 with a bid of 300 he pays
    // 100, and with a bid above the price nothing.
    Pay(client, std::max(sale.auction.reserve - sale.auction.playerBid, 0));
    Win(sale);
    Close(sale);
  }

 private:
  // Whether a card is set decides whose sale it is, and with that who may bid, buy or withdraw and
  // how it ends.
  struct Sale {
    Server::Auction auction;
    std::optional<Server::Card> card = {};  // of the player, where he sells it
    bool hasRival = false;                  // who will bid more than the player
  };
  [[noreturn]] static void Fail(const char* reason) { throw std::runtime_error(reason); }

  // Gives null for a sale that is closed, which is how a delayed call learns that it came too
  // late.
  Sale* Find(const std::optional<std::string>& id) {
    const auto found = std::ranges::find(all_, id, [](const Sale& one) { return one.auction.id; });
    return found == all_.end() ? nullptr : &*found;
  }
  // For requests, where a sale that is gone or was never there is an error.
  Sale& At(const std::optional<std::string>& id) {
    Sale* found = Find(id);
    return found ? *found : throw std::runtime_error("is over");
  }
  // The definitions are looked up by card, so a bare card is made up that carries nothing but the
  // kind.
  const Server::MonsterDefinition& KindOf(const Server::Auction& auction) const {
    return cards_.DefinitionOf(Server::Card{.cardId = std::int32_t(auction.cardId)});
  }

  // The player's own listings and his bids are asked for first, and for them no other filter
  // counts.
  bool Fits(const Sale& sale, const Search& search) const {
    const Server::Auction& auction = sale.auction;
    if (search.playersListings) return sale.card.has_value();
    if (search.playersBids) return auction.playerBid > 0;
    if (sale.card) return false;  // nobody bids on his own
    const Server::MonsterDefinition& kind = KindOf(auction);
    // A default value in the search means that no rarity, or below no race, was chosen.
    if (search.rarityFilter != Rarities() && kind.rarity != search.rarityFilter) return false;
    if (search.raceFilter != MonsterTypes() && kind.type != search.raceFilter) return false;
    // With no lists the search takes every kind, unless it is marked as specific: then it finds
    // nothing. Otherwise a match in either list is enough.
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
      // Negated, so that the highest stat comes first.
      return -(KindOf(auction).*stat->second);
    }
    if (by == ReserveAscending) return auction.reserve;
    if (by == ReserveDescending) return -auction.reserve;
    if (by == TimeDescending) return -auction.endTime;
    if (by == MonsterLevel) return -auction.cardLevel;
    // Only the first skill counts; a card without skills gets 0 and so comes after those with a
    // level above that.
    if (by == SkillLevel) return auction.skills.empty() ? 0 : -auction.skills.front().level;
    if (by == Rarity) return -rarityIndex_.at(KindOf(auction).rarity);
    // Any order not handled above falls back to what ends soonest.
    return by == Bids ? -auction.bids : auction.endTime;
  }

  void Pay(Client& client, std::int32_t price) {
    world_.Shared<Stock>().Pay({{.type = Resources::Silver, .amount = price}});
    world_.Shared<Stock>().Push(client);
  }

  void Open(Sale sale) {
    all_.push_back(std::move(sale));
    // Takes the auction from the vector, since the parameter has been moved from.
    EndLater(all_.back().auction);
  }
  void EndLater(const Server::Auction& auction) {
    After(auction.endTime - LocalWorld::Now(), *auction.id, &AuctionHouse::End);
  }
  /// Unless it is over by then.
  void After(std::int64_t milliseconds, const std::string& id,
             void (AuctionHouse::*operation)(Sale&)) {
    // Looks the sale up again by id when the time has come, because by then it may have moved
    // within the vector or been closed.
    world_.game.After(std::chrono::milliseconds(milliseconds), [this, id, operation] {
      if (Sale* sale = Find(id)) (this->*operation)(*sale);
    });
  }

  /// What nobody has bid on can be bought for as long again.
  void End(Sale& sale) {
    Server::Auction& auction = sale.auction;
    // The flag lets this happen only once: the next End finds it set and closes the sale.
    if (!sale.card && auction.bids == 0 && !auction.isBuyout) {
      auction.isBuyout = true;
      auction.endTime += Pace::Of(kSaleTime);
      return EndLater(auction);
    }
    // The player's own sale pays its reserve whether or not there were bids.
    if (sale.card) {
      SendSilver("GIFT_AUCTION_SOLD", auction.reserve);
    } else if (auction.playerBid >= auction.reserve) {
      Win(sale);
    } else if (auction.playerBid > 0) {
      world_.Shared<Progress>().Count(Stats::AuctionsLost);
      SendSilver("GIFT_AUCTION_LOST", auction.playerBid);
    }
    Close(sale);
  }
  /// The lowest price tells how much more it takes now.
  void Outbid(Sale& sale) {
    // In whole numbers: a bid of 105 gives 1155 / 10 = 115, plus 1 makes 116. The 1 keeps the
    // price above small bids too: 5 would otherwise stay 5.
    sale.auction.reserve = sale.auction.playerBid * 11 / 10 + 1;
    ++sale.auction.bids;
    world_.game.Tell(Server::Toast{.type = NotificationTypes::GenericOnline,
                                   .message = Server::OptionallyLocalisedString{
                                       .content = "AUCTION_OUTBID", .inStringTable = true}});
  }
  // Works out the index from the address, so it must be given the element of the vector and not a
  // copy. The reference is no longer usable afterwards.
  void Close(const Sale& sale) { all_.erase(all_.begin() + (&sale - all_.data())); }

  /// The card comes as a gift.
  void Win(const Sale& sale) {
    const Server::Auction& auction = sale.auction;
    world_.Shared<Progress>().Count(Stats::AuctionsWon);
    // The auctions of others hold no card, so one is made from the kind, level, experience and
    // skills that were shown.
    Server::Card card = Cards::Fresh(auction.cardId);
    card.statLevel = auction.cardLevel;
    card.statExperience = auction.cardXp;
    cards_.Teach(card, auction.skills);
    Send("GIFT_AUCTION_WON", {.cards = {MonsterTypes(auction.cardId)}}, {card});
  }
  void SendSilver(const char* text, std::int32_t amount) {
    Send(text, {.contents = {{.type = Resources::Silver, .amount = amount}}});
  }
  void Send(const char* text, Server::Gift gift, std::vector<Server::Card> cards = {}) {
    // The text is a key into the string table, not words to be shown as they are.
    gift.description = Server::OptionallyLocalisedString{.content = text, .inStringTable = true};
    world_.Shared<Gifts>().Add(std::move(gift), std::move(cards));
  }

  LocalWorld& world_;
  Cards& cards_;
  const GameSettings& settings_;
  std::map<Rarities, std::int32_t> rarityIndex_;
  std::vector<Sale> all_;
  int opened_ = 0;
};

// Each handler holds a share of the house, which keeps it alive for them and for the delayed calls
// that point to it.
const LocalWorld::Answers auctions([](LocalWorld& world) {
  const auto house = std::make_shared<AuctionHouse>(world);
  auto answer = [&](auto operation) { return std::bind_front(operation, house); };
  // A lambda, because Find has two overloads and its address alone would not tell which is meant.
  world.game.On<Search>([house](auto& client, const auto& search) { house->Find(client, search); });
  world.game.On<Server::RequestAuctionAdd>(answer(&AuctionHouse::Sell));
  world.game.On<Server::RequestAuctionRemove>(answer(&AuctionHouse::Withdraw));
  world.game.On<Server::RequestAuctionBid>(answer(&AuctionHouse::Bid));
  world.game.On<Server::RequestAuctionBuyout>(answer(&AuctionHouse::BuyOut));
});

}  // namespace
