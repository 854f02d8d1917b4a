// The hero: how he rises, what he wears, what the forge makes for him, and whose heroes he holds.
#include <algorithm>
#include <numeric>

#include "enums/EffectTypes.h"
#include "enums/GlobalSettings.h"
#include "enums/HeroStates.h"
#include "enums/InterstitialTypes.h"
#include "enums/Resources.h"
#include "enums/Stats.h"
#include "protocol/Crafting.h"
#include "protocol/Definitions.h"
#include "protocol/Equipment.h"
#include "protocol/Heroes.h"
#include "protocol/Snapshots.h"
#include "world/Luck.h"
#include "world/game/Boosts.h"
#include "world/game/GameSettings.h"
#include "world/game/Interstitials.h"
#include "world/game/Players.h"
#include "world/game/Progress.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;
using Server::HeroEquipment;

// Recipes and speed-ups count in seconds, dates in milliseconds. A job of 90 seconds that starts
// at 1000 ends at 91000.
constexpr std::int64_t kSecond = 1000;

/// The one whose member has that value. The request fails where there is none.
template <class List, class Member, class Value>
auto& At(List& list, Member member, const Value& value) {
  // The result refers to the element itself, since a throw in one branch leaves the other an
  // lvalue. It holds as long as the list neither moves nor erases that element.
  const auto found = std::ranges::find(list, value, member);
  return found == list.end() ? throw std::runtime_error("no such thing") : *found;
}

/// The pieces of equipment. The stock counts them, too.
class Wardrobe {
 public:
  explicit Wardrobe(LocalWorld& world)
      : players_(world.Shared<Players>()),
        stock_(world.Shared<Stock>()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
        pieces_(world.Read<Server::UpdateEquipmentState>("equipment").equipmentAdded) {
    // Add gives one of the type for a new piece and Remove pays one, so the loaded pieces have to
    // be counted in here as well.
    for (const HeroEquipment& piece : pieces_) stock_.Give({{.type = piece.type, .amount = 1}});
    // The worn pieces are looked up anew at each call, so a change of clothes needs no notice
    // here. The callback keeps this, so the wardrobe must live as long as the source is asked.
    world.Shared<Boosts>().sources.push_back([this] { return EffectsOfWorn(); });
  }

  void TellAll(Client& client) {
    client.Push(Server::UpdateEquipmentState{.equipmentAdded = pieces_});
  }

  // An empty id takes off whatever is in the slot: it skips the checks, and Put records the slot
  // as empty. Otherwise the piece must be owned, made for that slot, and ask for no more than the
  // hero's level. A piece for level 10 fits a hero of level 10.
  void Wear(Client& client, const Server::ModifyEquipment& request) {
    if (!request.equipmentId.empty()) {
      const Server::HeroEquipmentDefinition& kind = KindOf(Find(request.equipmentId));
      if (kind.slot != request.slot) throw std::runtime_error("does not fit there");
      if (kind.reqHeroLevel > players_.Me().heroInfo->heroLevel) {
        throw std::runtime_error("is for better heroes");
      }
    }
    Put(client, {.equipmentId = request.equipmentId, .slot = request.slot});
  }

  void TakeApart(Client& client, const Server::DestroyEquipment& request) {
    // Everything below works on the copy that Remove returns, as the piece itself has left pieces_
    // by now.
    const HeroEquipment piece = Remove(client, request.equipmentId.value_or(""));
    Server::EquipmentDestroyed destroyed{.equipmentIds = {*piece.equipmentId}};
    const Server::HeroEquipmentDefinition& kind = KindOf(piece);
    // The two lists run in parallel: dismantleResource[i] comes amount[i] times. The materials
    // take the level of the piece, so one of level 4 yields materials of level 4. Without
    // grantRewards the loop ends before its first step and the piece goes for nothing.
    for (std::size_t i = 0; request.grantRewards && i < kind.dismantleResource.size(); ++i) {
      destroyed.grantedMaterials.push_back(
          {.type = kind.dismantleResource[i], .amount = kind.amount.at(i), .level = piece.level});
    }
    stock_.Give(destroyed.grantedMaterials);
    stock_.Push(client);
    client.Push(destroyed);
  }

  void TakeSnapshot(Client& client, const Server::SnapshotEquipment& request) {
    // The map only grows, so its size gives a new name each time: equipment0, then equipment1.
    const std::string hash = "equipment" + std::to_string(snapshots_.size());
    // The right side of the assignment runs first, so an unknown piece fails the request before an
    // entry is made.
    HeroEquipment& copy = snapshots_[hash] = Find(request.equipmentId.value_or(""));
    // The copy goes by its hash instead of the id of the piece, and stays as it is when the piece
    // is taken apart later.
    copy.equipmentId = hash;
    client.Push(Server::SnapshotEquipmentResult{.equipmentSnapshotHash = hash});
  }
  void ShowSnapshot(Client& client, const Server::RequestEquipmentSnapshot& request) {
    // An absent hash fails in value(), an unknown one in at().
    client.Push(Server::RequestEquipmentSnapshotResult{
        .heroEquipment = snapshots_.at(request.snapshotHash.value())});
  }

  /// The request fails for a piece that the player doesn't own.
  const HeroEquipment& Find(const std::string& id) const {
    // The reference points into pieces_. Add may move the elements and Remove erases one, so don't
    // hold it across either.
    return At(pieces_, &HeroEquipment::equipmentId, id);
  }
  /// Gives it, and takes it off where the hero wears it.
  HeroEquipment Remove(Client& client, const std::string& id) {
    // This has to be a copy, since the next line erases the original and the caller still needs
    // its type and level.
    const HeroEquipment piece = Find(id);
    std::erase_if(pieces_, [&](const auto& one) { return one.equipmentId == id; });
    stock_.Pay({{.type = piece.type, .amount = 1}});
    for (const Server::EquippedHeroEquipment& worn : players_.Me().equipment) {
      if (worn.equipmentId == id) {
        // Put changes the very list that the loop walks, so the loop must end right after it. The
        // new item names only the slot, which leaves it empty.
        Put(client, {.slot = worn.slot});
        break;
      }
    }
    return piece;
  }

  // The result points into pieces_ and holds until a piece is added or removed.
  const HeroEquipment& Add(Resources type, std::int32_t level) {
    // The single delta of 1 goes to the first effect that EffectsOfWorn lets through. Further
    // effects keep the values of their definition.
    pieces_.push_back({.equipmentId = "made-" + std::to_string(++made_),
                       .level = level,
                       .type = type,
                       .statDeltas = {1}});
    const std::vector<std::int32_t>& chances = KindOf(pieces_.back()).shinyChance;
    // The chances are percentages by level, from 1: level 3 reads chances[2], and 25 there becomes
    // 0.25. A level past the end of the list is not shiny. Level 0 wraps to a huge index and so
    // isn't either.
    const auto place = std::size_t(level - 1);
    pieces_.back().shiny = place < chances.size() && Luck::Favours(float(chances[place]) / 100);
    stock_.Give({{.type = type, .amount = 1}});
    return pieces_.back();
  }

 private:
  const Server::HeroEquipmentDefinition& KindOf(const HeroEquipment& piece) const {
    return At(definitions_.heroEquipment, &Server::HeroEquipmentDefinition::type, piece.type);
  }
  Boosts::Effects EffectsOfWorn() const {
    Boosts::Effects effects;
    for (const Server::EquippedHeroEquipment& worn : players_.Me().equipment) {
      // Put leaves such an entry for a slot from which a piece was taken off. Find would fail for
      // it.
      if (worn.equipmentId.empty()) continue;
      const HeroEquipment& piece = Find(worn.equipmentId);
      std::size_t line = 0;  // in which the client shows it
      // The effect is copied, because its delta changes below and the definition must stay as it
      // is for the next call.
      for (Server::EffectDefinition effect :
           At(definitions_.resources, &Server::ResourceDefinition::type, piece.type).buffs) {
        // Level 0 stands for pieces of every level, another number for that level alone. In the
        // same way, marked 0 takes every piece and marked 1 only a shiny one.
        const bool isOfLevel = effect.level == 0 || effect.level == piece.level;
        if (!isOfLevel || (effect.marked != 0 && effect.marked != piece.shiny)) continue;
        // The line counts only the effects that passed. If a piece of level 2 has effects for
        // levels 1, 2 and 2, the first is skipped, and statDeltas[0] goes to the second.
        if (line < piece.statDeltas.size()) effect.delta += std::int32_t(piece.statDeltas[line]);
        ++line;
        effects.push_back(effect);
      }
    }
    return effects;
  }
  // Keeps one entry for a slot by erasing the old one first. The item must not refer into the worn
  // list itself, since erasing shifts its elements.
  void Put(Client& client, const Server::EquippedHeroEquipment& item) {
    auto& worn = players_.Me().equipment;
    std::erase_if(worn, [&](const auto& one) { return one.slot == item.slot; });
    worn.push_back(item);
    client.Push(Server::UpdateEquippedState{.equippedItems = {item}});
  }

  Players& players_;
  Stock& stock_;
  const Server::UpdateGameDefinitions definitions_;
  std::vector<HeroEquipment> pieces_;
  std::map<std::string, HeroEquipment> snapshots_;  // of pieces that the player shared
  int made_ = 0;
};

/// Makes one piece at a time, and what is paid for at once.
class Forge {
 public:
  explicit Forge(LocalWorld& world)
      : game_(world.game),
        player_(world.Shared<Players>().Me()),
        stock_(world.Shared<Stock>()),
        wardrobe_(world.Shared<Wardrobe>()),
        interstitials_(world.Shared<Interstitials>()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")),
        settings_(world.Shared<GameSettings>()) {}

  // Checks and the draw of the level come before the payment, so a request that they refuse costs
  // nothing. DrawLevel also looks up the catalyst, so an unknown one fails there and not after the
  // materials are paid. An instant job leaves job_, used_ and product_ alone, which is why it may
  // run beside a timed one.
  void Start(Client& client, const Server::StartCrafting& request) {
    if (isBusy_ && !request.instant) throw std::runtime_error("one at a time");
    const auto& recipe = At(definitions_.craftingRecipes,
                            &Server::CraftingRecipeDefinition::resourceType, request.recipe->type);
    std::vector<Resources> materials;
    for (const Server::ResourceAmount& one : request.materials) materials.push_back(one.type);
    // The order is free, but each type must come as often as in the recipe. For A, A, B the
    // request B, A, A passes and A, B, B does not.
    if (!std::ranges::is_permutation(materials, recipe.material)) {
      throw std::runtime_error("not these materials");
    }
    const Server::ResourceAmount product{
        .type = recipe.output.front(), .amount = 1, .level = DrawLevel(request)};
    Stock::Amounts used = request.materials;
    // The recipe is used up like a material. This list is kept for Cancel, while the gold goes
    // only into the costs.
    used.push_back({.type = request.recipe->type, .amount = 1, .level = request.recipe->level});
    Stock::Amounts costs = used;
    if (request.instant) {
      costs.push_back({.type = Resources::Gold,
                       .amount = stock_.PriceOf(Resources::Duration, recipe.duration)});
    }
    stock_.Pay(costs);
    if (!request.catalystId.empty()) {
      wardrobe_.Remove(client, request.catalystId);
      client.Push(Server::UpdateEquipmentState{.equipmentRemoved = {request.catalystId}});
    }
    stock_.Push(client);
    if (request.instant) {
      // The product is captured by value, since the local one ends with this method.
      return game_.After(std::chrono::milliseconds(0), [this, product] { HandOver(product); });
    }

    const std::int64_t now = LocalWorld::Now();
    // The factor shortens the time, and the cast drops the fraction: 90 seconds at 0.75 give 67.5,
    // so the job takes 67 seconds and ends 67000 milliseconds from now.
    const auto duration = std::int64_t(double(recipe.duration) *
                                       settings_.TimeLeft(GlobalSettings::CraftingSpeedBonus));
    job_ = {.currentJob = request.recipe,
            .startDate = now,
            .endDate = now + duration * kSecond,
            .duration = duration};
    used_ = used;
    product_ = product;
    // The flag has to be set before Go, whose callback does nothing without it.
    isBusy_ = true;
    Go();
  }

  void SpeedUp(Client& client, const Server::SpeedupCrafting& request) {
    // Looks into the item before it is paid, so one that holds no time is refused and kept. The
    // amount found here is in seconds.
    const Stock::Amounts saved = stock_.ContentsOf(request.speedupType, request.amount);
    if (!isBusy_ || saved.empty() || saved.front().type != Resources::Duration) {
      throw std::runtime_error("saves no time");
    }
    stock_.Pay({{.type = request.speedupType, .amount = request.amount}});
    stock_.Push(client);
    // The end doesn't move behind the present. With 30 seconds left, an item of 60 seconds ends
    // the job now and the rest is lost.
    job_.endDate = std::max(job_.endDate - saved.front().amount * kSecond, LocalWorld::Now());
    Go();
  }

  /// Everything but a catalyst comes back.
  void Cancel(Client& client, const Server::CancelCrafting&) {
    // Tests and clears the flag in one step. A callback that still waits for this job then finds
    // it cleared and makes nothing.
    if (!std::exchange(isBusy_, false)) throw std::runtime_error("nothing to stop");
    stock_.Give(used_);
    stock_.Push(client);
    // The job stays in job_, but ends now, so what Tell sends shows no time left.
    job_.endDate = LocalWorld::Now();
    Tell();
  }

  void Fuse(Client& client, const Server::CraftingFuseMaterialsRequest& request) {
    const auto needed =
        std::int64_t(settings_[GlobalSettings::CraftingMaterialFusionNumberRequired]);
    // Level 1 has no lower level to be made from, and an amount below 1 would ask for a payment of
    // zero or less.
    if (request.amount < 1 || request.level < 2) throw std::runtime_error("makes nothing");
    stock_.Pay(
        {{.type = request.type, .amount = needed * request.amount, .level = request.level - 1}});
    stock_.Give({{.type = request.type, .amount = request.amount, .level = request.level}});
    stock_.Push(client);
    client.Push(Server::CraftingFuseMaterialsResponse{.numberGained = request.amount});
  }

 private:
  using Chances = std::vector<double>;  // by level, from 1

  /// By the chances that the forge's page tells.
  std::int32_t DrawLevel(const Server::StartCrafting& request) const {
    const auto& plan = At(definitions_.craftingRecipeLevels,
                          &Server::CraftingRecipeLevelDefinition::level, request.recipe->level);
    // A copy, since materials and catalyst shift the chances for this request alone.
    Chances chances(plan.outputChance.begin(), plan.outputChance.end());
    for (const Server::ResourceAmount& material : request.materials) {
      // A material above materialMax counts as one of that level.
      const auto level = std::size_t(std::min(material.level, plan.materialMax));
      // A material can strengthen a level that the plan allows, but can't open one whose chance is
      // 0. With a gain of 5, two materials of level 3 turn 0, 50, 50 into 0, 50, 60.
      const bool isLikely = level >= 1 && level <= chances.size() && chances[level - 1] > 0;
      if (isLikely) {
        chances[level - 1] += settings_[GlobalSettings::CraftingOutputLevelGainPerMaterial];
      }
    }
    if (!request.catalystId.empty()) {
      // With materialMin 2 and materialMax 4, a catalyst of level 6 counts as 4 and so is 2 above.
      // One below the minimum counts as 0 above.
      const int level = std::min(wardrobe_.Find(request.catalystId).level, plan.materialMax);
      AddCatalyst(chances, std::max(0, level - plan.materialMin));
    }
    // A plan without chances makes its own level. Otherwise the pick is a place in the list from
    // 0, so 1 is added to get the level.
    return chances.empty() ? plan.level : std::int32_t(Luck::Pick(chances)) + 1;
  }
  /// The further it is above what the plan needs, the likelier it makes the best results.
  void AddCatalyst(Chances& chances, int levelsAbove) const {
    using enum GlobalSettings;
    const double low = settings_[CraftingOutputCatalystChanceModifierLow],
                 medium = settings_[CraftingOutputCatalystChanceModifierMed],
                 high = settings_[CraftingOutputCatalystChanceModifierHigh];
    // A row is for the levels above, a column for the best, second and third level that can come
    // out.
    const double gains[][3] = {{0, 0, medium}, {0, medium, low}, {high, medium, low}};
    if (levelsAbove > 2) return;
    // The gains are percentages of this sum, taken before the loop so that one gain doesn't
    // enlarge the next.
    const double whole = std::accumulate(chances.begin(), chances.end(), 0.0);
    std::size_t place = 0;  // from the best level down
    for (auto chance = chances.rbegin(); chance != chances.rend() && place < 3; ++chance) {
      // A level without a chance takes no place. For 0, 60, 40 and one level above, with a medium
      // gain of 10, the best level stays at 40 and the second rises from 60 to 70.
      if (*chance <= 0) continue;
      *chance = std::max(0.0, *chance + gains[levelsAbove][place++] * whole / 100);
    }
  }

  void Tell() {
    // The player's own record is kept in step, because other updates send the whole player.
    player_.craftingState = job_;
    game_.Tell(job_);
  }
  /// Whoever is called for a job that has become shorter meanwhile finds nothing to do.
  void Go() {
    Tell();
    // Each call leaves one more callback waiting, and none is withdrawn. The end date captured
    // here tells which of them belongs to the job as it stands.
    game_.After(
        std::chrono::milliseconds(std::max<std::int64_t>(job_.endDate - LocalWorld::Now(), 0)),
        [this, end = job_.endDate] {
          if (isBusy_ && job_.endDate == end) Finish();
        });
  }
  void Finish() {
    isBusy_ = false;
    HandOver(product_);
  }
  // The piece is added first, as that changes the stock whose changes are told next. The reference
  // to it points into the wardrobe, so no piece may be added or removed before the last line.
  void HandOver(const Server::ResourceAmount& product) {
    const HeroEquipment& made = wardrobe_.Add(product.type, product.level);
    game_.Tell(Server::UpdateEquipmentState{.equipmentAdded = {made}});
    game_.Tell(stock_.Changes());
    game_.Tell(Server::CraftingResult{.newItems = {product}, .uniqueIds = {*made.equipmentId}});
    interstitials_.Add({.type = InterstitialTypes::CraftingComplete,
                        .craftingData = Server::CraftingInterstitialData{
                            .craftedItems = {product}, .equipmentIds = {*made.equipmentId}}});
  }

  PacketServer& game_;
  Server::Player& player_;
  Stock& stock_;
  Wardrobe& wardrobe_;
  Interstitials& interstitials_;
  const Server::UpdateGameDefinitions definitions_;
  const GameSettings& settings_;
  Server::CraftingState job_;
  // What Cancel gives back. This and product_ count only while isBusy_ is set.
  Stock::Amounts used_;
  Server::ResourceAmount product_;
  bool isBusy_ = false;
};

/// The hero rises by the experience that he has, and gets the points of each level.
class Training {
 public:
  explicit Training(LocalWorld& world)
      : game_(world.game),
        player_(world.Shared<Players>().Me()),
        stock_(world.Shared<Stock>()),
        levels_(world.Read<Server::UpdateGameDefinitions>("definitions").heroLevels) {
    world.Shared<Progress>().watchers.push_back([this] { Rise(); });
    world.Shared<Boosts>().sources.push_back([this] { return EffectsOfLevels(); });
  }

 private:
  Boosts::Effects EffectsOfLevels() const {
    Boosts::Effects effects;
    for (const Server::HeroLevelDefinition& level : levels_) {
      // The effects of all levels up to the present one add up, instead of the highest replacing
      // the others.
      if (level.level > player_.heroInfo->heroLevel) continue;
      effects.insert(effects.end(), level.effects.begin(), level.effects.end());
    }
    return effects;
  }
  void Rise() {
    const std::int32_t before = player_.heroInfo->heroLevel;
    for (const Server::HeroLevelDefinition& level : levels_) {
      // The level is read anew at each step, so one pass can climb several levels if the list
      // ascends. A hero of level 3 with the experience for 5 passes 4 and gets the points of both.
      const bool isNext = level.level == player_.heroInfo->heroLevel + 1;
      // The experience is compared but not paid, so xpRequired is a total from the start and not
      // the distance from the level before.
      if (!isNext || stock_.AmountOf(Resources::HeroXP) < level.xpRequired) continue;
      player_.heroInfo->heroLevel = level.level;
      for (const Server::EffectDefinition& effect : level.effects) {
        // Resources are handed out once, on reaching the level. The other effects work through
        // EffectsOfLevels.
        if (effect.type != EffectTypes::ResourceAmount) continue;
        stock_.Give({{.type = effect.resourceType, .amount = effect.delta}});
      }
    }
    // Progress calls this for its own reasons, so most of the messages would be idle without this
    // check.
    if (player_.heroInfo->heroLevel == before) return;
    game_.Tell(stock_.Changes());
    game_.Tell(Server::UpdatePlayerData{.players = {player_}});
  }

  PacketServer& game_;
  Server::Player& player_;
  Stock& stock_;
  const std::vector<Server::HeroLevelDefinition> levels_;
};

/// Whose heroes the player holds.
class Prison {
 public:
  explicit Prison(LocalWorld& world)
      : players_(world.Shared<Players>()), progress_(world.Shared<Progress>()) {}

  void Capture(Client& client, const Server::RequestCaptureHero& request) {
    const bool isSubject = std::ranges::count(Me().subjects, request.playerId.value_or("")) > 0;
    if (!isSubject || IsHeld(request.playerId)) throw std::runtime_error("can't be captured");
    // The list changes before Put, which sends the player together with it.
    Me().captives.push_back(request.playerId.value_or(""));
    progress_.Count(Stats::HeroCaptures);
    Put(client, request.playerId, HeroStates::Captured);
  }
  void Release(Client& client, const Server::RequestReleaseHero& request) {
    Free(client, request.playerId, HeroStates::Free);
  }
  void Sacrifice(Client& client, const Server::RequestSacrificeHero& request) {
    Free(client, request.playerId, HeroStates::Sacrificed);
  }

 private:
  // The player himself must have heroInfo here. Only for others does Put create it.
  Server::HeroInfo& Me() { return *players_.Me().heroInfo; }
  bool IsHeld(const std::optional<std::string>& id) {
    return std::ranges::count(Me().captives, id.value_or("")) > 0;
  }
  // Release and sacrifice differ only in the state. The hero leaves the captives before Put sends
  // the list.
  void Free(Client& client, const std::optional<std::string>& id, HeroStates state) {
    if (!IsHeld(id)) throw std::runtime_error("is not here");
    std::erase(Me().captives, *id);
    Put(client, id, state);
  }
  void Put(Client& client, const std::optional<std::string>& id, HeroStates state) {
    Server::Player& player = players_.At(id.value_or(""));
    if (!player.heroInfo) player.heroInfo = Server::HeroInfo();
    player.heroInfo->heroState = state;
    player.heroInfo->lastStateChange = LocalWorld::Now();
    if (state == HeroStates::Sacrificed) player.heroInfo->sacrificer = players_.Me().playerId;
    // Both players have changed: one holds the list of captives, the other the state of his hero.
    client.Push(Server::UpdatePlayerData{.players = {players_.Me(), player}});
  }

  Players& players_;
  Progress& progress_;
};

const LocalWorld::Answers heroes([](LocalWorld& world) {
  Wardrobe& wardrobe = world.Shared<Wardrobe>();
  Forge& forge = world.Shared<Forge>();
  Prison& prison = world.Shared<Prison>();
  // The result isn't needed. The constructor of Training hooks it into Progress and Boosts, and no
  // request leads to it.
  world.Shared<Training>();
  world.initialState.push_back(std::bind_front(&Wardrobe::TellAll, &wardrobe));
  world.game.On<Server::ModifyEquipment>(std::bind_front(&Wardrobe::Wear, &wardrobe));
  world.game.On<Server::DestroyEquipment>(std::bind_front(&Wardrobe::TakeApart, &wardrobe));
  world.game.On<Server::SnapshotEquipment>(std::bind_front(&Wardrobe::TakeSnapshot, &wardrobe));
  world.game.On<Server::RequestEquipmentSnapshot>(
      std::bind_front(&Wardrobe::ShowSnapshot, &wardrobe));
  world.game.On<Server::StartCrafting>(std::bind_front(&Forge::Start, &forge));
  world.game.On<Server::SpeedupCrafting>(std::bind_front(&Forge::SpeedUp, &forge));
  world.game.On<Server::CancelCrafting>(std::bind_front(&Forge::Cancel, &forge));
  world.game.On<Server::CraftingFuseMaterialsRequest>(std::bind_front(&Forge::Fuse, &forge));
  world.game.On<Server::RequestCaptureHero>(std::bind_front(&Prison::Capture, &prison));
  world.game.On<Server::RequestReleaseHero>(std::bind_front(&Prison::Release, &prison));
  world.game.On<Server::RequestSacrificeHero>(std::bind_front(&Prison::Sacrifice, &prison));
});

}  // namespace
