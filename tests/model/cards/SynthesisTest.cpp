/*
 * Checks synthesis, in which one card is given up to raise or replace a skill of another, first as
 * plain rules and then as a conversation with the server. The first fixture pushes a small set of
 * definitions and builds cards from lists of skills, so the rules can be asked directly for what
 * fits, how likely it is and what it costs. The second one adds a scripted server answer and notes
 * what SynthesisState reports. A request there marks both cards as busy until a result, a lost
 * connection or an acknowledgement without result ends it. A failure may leave an attempt open,
 * which Retry continues and Cancel gives up.
 */
#include "model/cards/Synthesis.h"

#include "enums/EntityCategories.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/MonsterVariantTypes.h"
#include "enums/Resources.h"
#include "enums/SkillSubTypes.h"
#include "enums/SkillTypes.h"
#include "enums/SquadGridTypes.h"
#include "enums/SquadStates.h"
#include "enums/Stats.h"
#include "enums/StoreItems.h"
#include "enums/Strings.h"
#include "model/StateTest.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/SynthesisState.h"
#include "model/entities/Entity.h"
#include "model/store/SpendGate.h"
#include "protocol/Cards.h"
#include "protocol/Definitions.h"
#include "protocol/Entities.h"
#include "protocol/Resources.h"
#include "protocol/Squads.h"
#include "support/HearsAnswers.h"
#include "ui/pages/DialogSystem.h"

namespace {

constexpr auto kStag = Monsters(201), kPaleStag = Monsters(202), kToad = Monsters(203);
constexpr auto kRace = MonsterTypes(301);
constexpr auto kCommon = Rarities(401);
constexpr auto kGore = Entities(501), kBite = Entities(502), kHowl = Entities(503),
               kSharpen = Entities(504), kWhet = Entities(505), kSlot = Entities(506),
               kInborn = Entities(507);
constexpr auto kStrike = SkillTypes(601), kSong = SkillTypes(602);

// The definitions below are the source of the figures expected further down. SkillUpgradeLevels
// makes 3 the highest level of a skill, and the pale stag shares a family with the stag through
// variantBase, while the toad stands alone.
class SynthesisTest : public StateTest {
 protected:
  struct Skill {
    Entities type;
    int level;
  };

  SynthesisTest() {
    using enum GlobalSettings;
    using enum MonsterVariantTypes;
    using enum StoreItems;
    // Of the skills made here, kInborn is the one that can't be deleted, which is what keeps it
    // from being passed on to another card.
    const auto skill = [](Entities type, SkillTypes kind, std::vector<SkillSubTypes> sub = {}) {
      return Server::EntityDefinition{.type = type,
                                      .label = {{LabelTypes::Name, Strings::MENU_CITY}},
                                      .category = EntityCategories::MonsterSkill,
                                      .canDelete = type != kInborn,
                                      .skillType = kind,
                                      .skillSubTypes = std::move(sub)};
    };
    server.Push(Server::UpdateGameDefinitions{
        .monsters = {{.uniqueId = kStag, .rarity = kCommon, .type = kRace, .skill = {kGore}},
                     {.uniqueId = kPaleStag,
                      .rarity = kCommon,
                      .type = kRace,
                      .skill = {kGore},
                      .variant = VariantA,
                      .variantBase = kStag},
                     {.uniqueId = kToad, .rarity = kCommon, .type = kRace, .skill = {kBite}}},
        .rarities = {{.rarity = kCommon,
                      .stat = {{Stats::Chance, 0.5f}, {Stats::PremiumChance, 0.9f}},
                      .retryBoost = 0.2f,
                      .acquireCostMultiplier = 1.05f,
                      .enhanceCostMultiplier = {1, 2.5f},
                      .discardValue = 7}},
        .globalSettings = {{SkillUpgradeLevels, "3"},
                           {SynthesisAcquireChanceStandard, "0.4"},
                           {SynthesisAcquireChancePremium, "0.9"}},
        .storeItems = {{.type = AcquireSoft, .currency = Resources::Silver, .cost = 2},
                       {.type = AcquirePremium, .currency = Resources::Gold, .cost = 20},
                       {.type = AcquireRetry, .currency = Resources::Gold, .cost = 10},
                       {.type = EnhanceSoft, .currency = Resources::Silver, .cost = 3},
                       {.type = EnhancePremium, .currency = Resources::Gold, .cost = 30},
                       {.type = EnhanceRetry, .currency = Resources::Gold, .cost = 15}},
        .troopProductionCosts = {{.race = kRace}},
        .entities = {skill(kGore, kStrike),
                     skill(kBite, kStrike),
                     skill(kHowl, kSong),
                     skill(kSharpen, kStrike, {SkillSubTypes::Modify}),
                     skill(kWhet, kSong, {SkillSubTypes::Modify}),
                     skill(kInborn, kStrike),
                     {.type = kSlot,
                      .category = EntityCategories::MonsterSkillSlot,
                      .skillType = kStrike}},
        .monsterVariantTypes = {{.uniqueId = Standard, .variantA = VariantA},
                                {.uniqueId = VariantA}}});
    SessionEvents::_onShutdown();  // the local world's own cards would take part
  }

  /// Its skills stand in its slots.
  Ref<Monster> Card(const std::string& id, Monsters kind, const std::vector<Skill>& skills) {
    Server::Card card{.id = id, .cardId = std::int32_t(kind), .statLevel = 1};
    Server::UpdateEntityState entities;
    for (const Skill& skill : skills) {
      card.skillIds.push_back(id + "/" + std::to_string(card.skillIds.size()));
      entities.entities.push_back(
          {.id = card.skillIds.back(), .type = skill.type, .level = skill.level});
    }
    // The skill entities have to be known before the card that lists their ids.
    server.Push(entities);
    server.Push(Server::UpdateInventoryState{.cardsAdded = {card}});
    return Real()[id];
  }
  void Forget(const std::string& id) {
    server.Push(Server::UpdateInventoryState{.cardsRemoved = {id}});
  }
  static const CardInventoryState::Monsters& Real() {
    return CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real);
  }
};

TEST_F(SynthesisTest, ASkillRisesByACardOfTheSameKind) {
  const Ref<Monster> stag = Card("stag", kStag, {{kGore, 1}, {kHowl, 3}, {kBite, 0}});
  // One digit for each slot, then a sign for the card as a whole. The two forms of CanEnhance are
  // compared this way: the sign must be + as soon as one slot can rise. Both are asked without a
  // sacrifice, so they look through the player's cards.
  const auto raisable = [&] {
    std::string slots;
    for (const Ref<BattleSkill>& skill : stag->Skills) {
      slots += Synthesis::CanEnhance(*stag, skill.get()) ? '1' : '0';
    }
    return slots + (Synthesis::CanEnhance(*stag) ? "+" : "-");
  };
  EXPECT_EQ(raisable(), "000-") << "it can't be sacrificed for itself";
  // The toad brings kBite, and the stag has that skill too, but at level 0, so it can't rise
  // either.
  Card("toad", kToad, {{kBite, 1}});
  EXPECT_EQ(raisable(), "000-") << "another kind";
  Card("other", kStag, {{kGore, 1}});
  EXPECT_EQ(raisable(), "100+") << "neither the highest level nor one not learned";
  // Even an idle squad at home withholds its cards.
  server.Push(Server::UpdateSquadStates{
      .squads = {{.squadId = "q",
                  .cards = {{.squadGridType = SquadGridTypes::FrontTop, .inventoryId = "other"}},
                  .state = SquadStates::Idle}}});
  EXPECT_EQ(raisable(), "000-") << "who is in a squad is not sacrificed";
}

// At level 3 the stag's single skill has nowhere to go, so a plain stag is of no use to it. The
// variant is, because it changes the kind of the card instead of a level. A card that is a variant
// already can't be promoted again.
TEST_F(SynthesisTest, AVariantPromotesACardThatKnowsEverything) {
  const Ref<Monster> stag = Card("stag", kStag, {{kGore, 3}});
  ASSERT_TRUE(Synthesis::AllSkillsMaxed(*stag));
  Card("plain", kStag, {{kGore, 1}});
  EXPECT_FALSE(Synthesis::CanEnhance(*stag));
  const Ref<Monster> pale = Card("pale", kPaleStag, {{kGore, 1}});
  EXPECT_TRUE(Synthesis::CanEnhance(*stag));
  EXPECT_TRUE(Synthesis::VariantPromotion(*stag, *pale));
  EXPECT_FALSE(Synthesis::VariantPromotion(*pale, *pale)) << "it is one already";
  EXPECT_FALSE(Synthesis::IsUnique(*pale));
}

TEST_F(SynthesisTest, ASlotTakesTheOwnSkillOfTheSacrifice) {
  // An empty place is a kSlot at level 1, and a closed one is the same entity at level 0. fits is
  // the answer for the slot itself, fitsEmptySlots the answer when filled slots may not be
  // replaced.
  struct Case {
    const char* why;
    std::vector<Skill> card;  // the slot in question is the second
    Entities offered;
    bool fits, fitsEmptySlots;
  };
  for (const Case& c : {
           // The offered skill has to match the slot's skill type, must not be on the card
           // already, and must be one its owner can lose. The limit of one modifying skill counts
           // across types: kWhet is a song and still keeps out kSharpen, which is a strike.
           Case{"an empty slot", {{kHowl, 1}, {kSlot, 1}}, kBite, true, true},
           Case{"a slot that isn't open", {{kHowl, 1}, {kSlot, 0}}, kBite, false, false},
           Case{"replaces another", {{kHowl, 1}, {kGore, 2}}, kBite, true, false},
           Case{"the same", {{kHowl, 1}, {kBite, 2}}, kBite, false, false},
           Case{"of another type", {{kGore, 1}, {kHowl, 2}}, kBite, false, false},
           Case{"known already", {{kBite, 1}, {kSlot, 1}}, kBite, false, false},
           Case{"a second that modifies", {{kWhet, 1}, {kSlot, 1}}, kSharpen, false, false},
           Case{"in place of one that does", {{kHowl, 1}, {kGore, 1}}, kSharpen, true, false},
           Case{"can't leave its owner", {{kHowl, 1}, {kSlot, 1}}, kInborn, false, false},
       }) {
    const Ref<Monster> stag = Card("stag", kStag, c.card);
    const Ref<Monster> toad = Card("toad", kToad, {{c.offered, 1}});
    const BattleSkill* slot = stag->Skills[1].get();
    EXPECT_EQ(Synthesis::CanAcquire(*stag, slot, *toad), c.fits) << c.why;
    // Without a sacrifice the function looks through the player's cards, and the toad is the one
    // to be found. The raw pointer selects the form for one slot, while the bool in the next two
    // calls selects the form for the whole card.
    EXPECT_EQ(Synthesis::CanAcquire(*stag, slot), c.fits) << c.why;
    EXPECT_EQ(Synthesis::CanAcquire(*stag, false), c.fits) << c.why;
    EXPECT_EQ(Synthesis::CanAcquire(*stag, true), c.fitsEmptySlots) << c.why;
    // The first place is out of reach whatever stands in it, also where it holds kHowl and not the
    // stag's defined kGore.
    EXPECT_FALSE(Synthesis::CanAcquire(*stag, stag->Skills[0].get())) << "its own skill stays";
  }
}

// A variant counts as one of the same kind, so the pale stag ends the stag's uniqueness. A kind of
// which the player has no card isn't unique either.
TEST_F(SynthesisTest, TellsTheOnlyOneOfItsKind) {
  const Ref<Monster> stag = Card("stag", kStag, {{kGore, 1}});
  EXPECT_TRUE(Synthesis::IsUnique(*stag));
  EXPECT_FALSE(Synthesis::IsUnique(*Monster::InPack(kToad, false))) << "the player has none";
  Card("pale", kPaleStag, {{kGore, 1}});
  EXPECT_FALSE(Synthesis::IsUnique(*stag));
}

TEST_F(SynthesisTest, WithoutASlotTheSacrificeMustHaveAcquiredASkill) {
  const Ref<Monster> stag = Card("stag", kStag, {{kGore, 1}});
  EXPECT_FALSE(Synthesis::CanAcquire(*stag, nullptr, *Card("toad", kToad, {{kBite, 1}})));
  EXPECT_TRUE(
      Synthesis::CanAcquire(*stag, nullptr, *Card("toad", kToad, {{kBite, 1}, {kSlot, 1}})));
}

TEST_F(SynthesisTest, ChancesAndCosts) {
  const Ref<Monster> stag = Card("stag", kStag, {{kGore, 3}});
  const BattleSkill* skill = stag->Skills[0].get();
  using namespace Synthesis;
  EXPECT_FLOAT_EQ(EnhanceChance(*stag, false, 0), 0.5f);
  // A retry closes a fifth of the gap to certainty, as retryBoost is 0.2: 0.5 + 0.2 * 0.5 = 0.6,
  // then 0.6 + 0.2 * 0.4 = 0.68. The chance therefore can't pass 1, and one that is 1 stays there.
  EXPECT_FLOAT_EQ(EnhanceChance(*stag, false, 1), 0.6f);
  EXPECT_FLOAT_EQ(EnhanceChance(*stag, false, 2), 0.68f);
  EXPECT_FLOAT_EQ(EnhanceChance(*stag, true, 0), 0.9f);
  EXPECT_FLOAT_EQ(AcquireChance(*stag, nullptr, false, 1), 0.4f) << "no skill, no retry";
  // The skill at level 3 adds 0.06 to the standard 0.4 and to the premium 0.9 alike, so it is a
  // sum and not a factor.
  EXPECT_FLOAT_EQ(AcquireChance(*stag, skill, false, 0), 0.46f);
  EXPECT_FLOAT_EQ(AcquireChance(*stag, skill, true, 0), 0.96f);
  EXPECT_FLOAT_EQ(WithRetries(1, 3, kCommon), 1);

  struct Case {
    int level;
    Attempt attempt;
    ResourceAmount cost;
  };
  // The level is the index into enhanceCostMultiplier, and past its end the factor is 1, so level
  // 2 costs 3 again. Fractions are rounded up: 3 * 2.5 = 7.5 becomes 8, 15 * 2.5 = 37.5 becomes
  // 38, and 2 * 1.05 = 2.1 becomes 3 for an acquisition.
  for (const Case& c :
       {Case{0, {}, {Resources::Silver, 3}}, Case{1, {}, {Resources::Silver, 8}},
        Case{2, {}, {Resources::Silver, 3}}, Case{1, {.premium = true}, {Resources::Gold, 75}},
        Case{1, {.premium = true, .retry = true}, {Resources::Gold, 38}},
        Case{1, {.acquire = true}, {Resources::Silver, 3}},
        Case{1, {.acquire = true, .premium = true}, {Resources::Gold, 21}}}) {
    EXPECT_EQ(Cost(c.level, kCommon, c.attempt), c.cost) << c.cost.Amount;
  }
  EXPECT_EQ(LevelForCost(skill, nullptr), 3);
  // Without a skill the card's own skill decides; the card itself is at level 1, so the 3 can't
  // come from there.
  EXPECT_EQ(LevelForCost(nullptr, stag.get()), 3);
  EXPECT_EQ(LevelForCost(nullptr, nullptr), 0);
}

// The outcome is kept as one string, the result's number followed by both card ids, or "nothing"
// when there is no result. 0 is a success and 2 a failure that may be retried.
class SynthesisStateTest : public SynthesisTest {
 protected:
  SynthesisStateTest() {
    SynthesisState::_onResult +=
        {kNoOwner, [this](const SynthesisAttempt& attempt, SynthesisResult result) {
           heard = std::to_string(int(result)) + " " + attempt.Card->InventoryId + "/" +
                   attempt.Sacrifice->InventoryId;
           souls = attempt.SoulsGained();
         }};
    SynthesisState::_onNoResult += {kNoOwner, [this] { heard = "nothing"; }};
    // The scripted server answers a first attempt with the number the test has chosen and any
    // retry with success. It changes neither skill levels nor cards, so the same two cards can be
    // used again within a test.
    world.game.On<Server::Synthesis>([this](auto& client, const Server::Synthesis& request) {
      if (result < 0) return;
      client.Push(Server::SynthesisResult{.result = request.retryAttempt > 0 ? 0 : result,
                                          .destinationCardId = request.enhanceCardId,
                                          .sourceCardId = request.sacrificeCardId,
                                          .skillId = request.skillId});
    });
    stag = Card("stag", kStag, {{kGore, 1}});
    other = Card("other", kStag, {{kGore, 1}});
  }
  static SynthesisState& State() { return *SynthesisState::Instance; }
  bool Request() {
    // Clearing the note first keeps a wait from being satisfied by the answer to an earlier
    // request.
    heard.clear();
    return State().Request(SynthesisType::Enhance, stag, other, stag->Skills[0], false);
  }

  int result = 0;  // below 0: the server says nothing
  std::string heard;
  int souls = 0;
  Ref<Monster> stag, other;
};

TEST_F(SynthesisStateTest, TheCardsAreBusyUntilTheResultComes) {
  world.game.Hold<Server::Synthesis>();
  ASSERT_TRUE(Request());
  EXPECT_TRUE(stag->NetworkBusy && other->NetworkBusy);
  EXPECT_FALSE(Request()) << "one at a time";
  Frames(3);
  // The result still names the sacrifice, although it has left the inventory before the answer
  // came.
  Forget("other");  // which the server may do first
  world.game.Release();
  EXPECT_EQ(server.Next<Server::Synthesis>().skillId, "stag/0");
  EXPECT_TRUE(Until([&] { return heard == "0 stag/other"; })) << heard;
  EXPECT_FALSE(stag->NetworkBusy || State().IsRequesting());
}

TEST_F(SynthesisStateTest, AFailureCanBeRetriedAlsoInALaterSession) {
  result = 2;
  Request();
  EXPECT_TRUE(Until([&] { return heard == "2 stag/other"; })) << heard;
  State().Retry();
  EXPECT_TRUE(Until([&] { return heard == "0 stag/other"; })) << heard;
  // The first request is taken off the queue so that the next one is the retry. It is paid with
  // gold although the first attempt wasn't.
  server.Next<Server::Synthesis>();
  const auto retry = server.Next<Server::Synthesis>();
  EXPECT_EQ(std::pair(retry.retryAttempt, retry.spendPremium), std::pair(1, true));
  State().Retry();
  EXPECT_FALSE(State().IsRequesting()) << "it has succeeded";

  // Resume sends nothing. It takes up an attempt that had failed before, names the skill by its
  // id, and reports the failure at once with the 7 souls of a common card, so that Retry has
  // something to continue.
  State().Resume(SynthesisType::Enhance, stag, other, "stag/0");
  EXPECT_EQ(heard, "2 stag/other");
  EXPECT_EQ(souls, 7);
  State().Retry();
  EXPECT_EQ(server.Next<Server::Synthesis>().skillId, "stag/0");

  // The retry just sent has to be finished before another attempt can be taken up.
  EXPECT_TRUE(Until([&] { return !State().IsRequesting(); }));
  State().Resume(SynthesisType::Enhance, stag, other, "stag/0");
  State().Cancel();
  State().Retry();
  EXPECT_FALSE(State().IsRequesting()) << "it was given up";
}

// The level can rise by research while the player is still deciding. SynthesisState looks at it
// when a request is made, and again while a failed attempt waits for its retry.
TEST_F(SynthesisStateTest, ASkillThatIsAtItsHighestLevelByNowIsNotPaidFor) {
  const auto research = [&](int level) {
    server.Push(
        Server::UpdateEntityState{.entities = {{.id = "stag/0", .type = kGore, .level = level}}});
  };
  research(3);
  EXPECT_FALSE(Request()) << "its research ended behind the question";
  research(2);
  result = 2;
  ASSERT_TRUE(Request());
  ASSERT_TRUE(Until([&] { return heard == "2 stag/other"; })) << heard;
  research(3);
  // The client gives up the open attempt by itself: the cancellation has gone out before Retry is
  // called, which then finds nothing to repeat.
  server.Next<Server::SynthesisCancel>();
  State().Retry();
  EXPECT_FALSE(State().IsRequesting());
  EXPECT_EQ(heard, "nothing");
  EXPECT_TRUE(State().Request(SynthesisType::Enhance, stag, Card("pale", kPaleStag, {{kGore, 1}}),
                              stag->Skills[0], false))
      << "it still promotes";
}

/// Else it is offered again.
TEST_F(SynthesisStateTest, AnotherTryThatIsLostIsMissedOnceTheServerHasTheSacrifice) {
  // The case without loss goes first, since the other one removes the sacrifice and leaves a
  // dialog open, which would spoil the check for an empty DialogSystem.
  for (const bool isTaken : {false, true}) {
    State().Resume(SynthesisType::Enhance, stag, other, "stag/0");
    world.game.Hold<Server::Synthesis>();
    State().Retry();
    // The line may be cut only after the retry has reached the server; otherwise the test would be
    // about a request that was not yet sent.
    ASSERT_TRUE(Until([this] { return world.game.IsHolding(); }));
    if (isTaken) Forget("other");
    LoseLine();
    EXPECT_TRUE(Until(HearsAnswers()));
    EXPECT_EQ(DialogSystem::Empty(), !isTaken);
  }
}

TEST_F(SynthesisStateTest, WhatHasNoResultIsOver) {
  result = -1;  // acknowledged, though nothing has come of it
  Request();
  EXPECT_TRUE(Until([&] { return heard == "nothing"; }));
  // The attempt was closed by the acknowledgement, so a result that follows belongs to nothing and
  // must not be reported.
  server.Push(Server::SynthesisResult{.destinationCardId = "stag"});
  EXPECT_EQ(heard, "nothing") << "too late";

  world.game.Hold<Server::Synthesis>();
  Request();
  Frames(3, 0.1);
  // The held request loses its answer with the connection. That ends the attempt in the same way
  // and frees the card, which would otherwise stay busy.
  world.game.Cut();
  EXPECT_TRUE(Until([&] { return heard == "nothing"; }));
  EXPECT_FALSE(stag->NetworkBusy || State().IsRequesting());
}

TEST_F(SynthesisStateTest, AsksBeforeMoreIsLostThanTheSacrifice) {
  using enum SynthesisType;
  const Ref<Monster> card = Card("card", kStag, {{kGore, 1}, {kSlot, 1}, {kHowl, 1}});
  const Ref<BattleSkill> own = card->Skills[0], empty = card->Skills[1], learned = card->Skills[2];
  // Confirm runs the callback immediately when there is nothing to ask, so a callback that hasn't
  // run by the time it returns means that a question is open.
  const auto asks = [&](SynthesisType type, const Ref<BattleSkill>& skill) {
    bool isAtOnce = false;
    SynthesisState::Confirm(type, other, skill, {kNoOwner, [&] { isAtOnce = true; }});
    return !isAtOnce;
  };
  EXPECT_FALSE(asks(Enhance, own));
  EXPECT_FALSE(asks(Enhance, nullptr));
  EXPECT_FALSE(asks(Acquire, empty));
  // Filling an empty slot costs no more than the sacrifice, but here the skill that was learned
  // would be lost too. A favourite as the sacrifice is asked about in either type of synthesis.
  EXPECT_TRUE(asks(Acquire, learned));
  other->IsFavourite = true;
  EXPECT_TRUE(asks(Enhance, own));
  EXPECT_TRUE(asks(Acquire, empty));
}

TEST_F(SynthesisStateTest, AsksBeforeGoldIsSpent) {
  const auto begin = [&](bool premium) {
    State().Begin(SynthesisType::Enhance, stag, other, stag->Skills[0], premium);
  };
  PushMe([](Server::Player&) {});
  // The amounts are exactly what one attempt costs at level 1: 3 * 2.5 rounded up is 8 silver, and
  // 30 * 2.5 is 75 gold.
  server.Push(
      Server::UpdatePlayerResources{.resources = {{.type = Resources::Silver, .amount = 8},
                                                  {.type = Resources::Gold, .amount = 75}}});
  // Silver is spent without a question, so the request is under way as soon as Begin returns.
  begin(false);
  EXPECT_TRUE(State().IsRequesting());
  EXPECT_TRUE(Until([&] { return !State().IsRequesting(); }));

  begin(true);
  EXPECT_TRUE(
      Until([] { return DialogSystem::PageIsOpen(GuiPageIdentifier::s_dialog_purchase_confirm); }));
  // With gold nothing is sent while the question is open; the request starts from the purchase's
  // callback.
  EXPECT_FALSE(State().IsRequesting());
  const GuiPageData question = DialogSystem::GetAllPageDatas().back();
  const auto* purchase = question.parameters.As<PurchaseConfirmationDialogParameters>();
  ASSERT_TRUE(purchase);
  EXPECT_EQ(purchase->ResourceAmount, (ResourceAmount{Resources::Gold, 75}));
  EXPECT_EQ(purchase->PurchaseName, "Fusion");
  purchase->Callback();
  EXPECT_TRUE(State().IsRequesting());
}

TEST_F(SynthesisStateTest, WhatDoesNotFitIsNotSent) {
  const Ref<Monster> toad = Card("toad", kToad, {{kBite, 1}});
  // The toad has no kGore to give, the first place can't take an acquired skill, and an
  // enhancement needs a skill to raise. Request returns false in these cases before it marks a
  // card as busy, so the valid request at the end still goes through.
  EXPECT_FALSE(State().Request(SynthesisType::Enhance, stag, toad, stag->Skills[0], false));
  EXPECT_FALSE(State().Request(SynthesisType::Acquire, stag, toad, stag->Skills[0], false));
  EXPECT_FALSE(State().Request(SynthesisType::Enhance, stag, other, nullptr, false));
  EXPECT_FALSE(stag->NetworkBusy);
  EXPECT_TRUE(Request());
}

}  // namespace
