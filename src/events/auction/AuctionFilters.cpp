/*
 * Holds what the player wants to see in the auction house: an order, a race, a rarity and a search
 * text. A choice made in a dialog is stored first and then announced through Changed. The choices
 * serve two ends: Request puts them into a search for the server, while CardsToSell applies them
 * here to the player's own cards. SetSearch turns the text into lists of monsters and skills once,
 * and both ends work with these lists.
 */
#include "events/auction/AuctionFilters.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/language/TextCase.h"
#include "enums/BattleSkills.h"
#include "enums/EntityCategories.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/MonsterTypes.h"
#include "enums/Rarities.h"
#include "events/auction/AuctionSearchDialog.h"
#include "events/auction/AuctionSortView.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/MonsterSortParams.h"
#include "model/entities/EntityState.h"
#include "protocol/Auction.h"
#include "ui/lists/SortFilterDialog.h"
#include "ui/pages/DialogSystem.h"
#include "views/cards/CardFilters.h"

MEMBERS(AuctionFilters, sortItemViewPrefab, raceItemViewPrefab, rarityItemViewPrefab, SortType,
        Race, Rarity, SearchLabel, IsSearching, AdjustSorting, AdjustRaceFilter, AdjustRarityFilter,
        OnSearchButtonPressed)

namespace {

/// What auctions are sorted by and cards are not stands for their level.
MonsterSortTypes OrderOfCards(AuctionSortTypes type) {
  // TimeAscending, the order after ResetFilters, has no case here, so the player's cards are then
  // sorted by level.
  switch (type) {
    case AuctionSortTypes::Rarity:
      return MonsterSortTypes::Rarity;
    case AuctionSortTypes::Cost:
      return MonsterSortTypes::Cost;
    case AuctionSortTypes::Siege:
      return MonsterSortTypes::Siege;
    case AuctionSortTypes::Range:
      return MonsterSortTypes::Range;
    case AuctionSortTypes::SPD:
      return MonsterSortTypes::Speed;
    case AuctionSortTypes::ATK:
      return MonsterSortTypes::Attack;
    case AuctionSortTypes::DEF:
      return MonsterSortTypes::Defence;
    case AuctionSortTypes::INT:
      return MonsterSortTypes::Intelligence;
    case AuctionSortTypes::SkillLevel:
      return MonsterSortTypes::Skill;
    default:
      return MonsterSortTypes::Level;
  }
}

// The text must be in lower case already, as only the name is converted here. It may stand
// anywhere in the name: "rag" finds "Dragon".
bool IsNamed(const LabelMap& labels, const std::string& lowerCaseText) {
  const std::string name = ToLower(definitions::GetString(labels, LabelTypes::Name));
  return name.find(lowerCaseText) != std::string::npos;
}

// Compares the entity behind each skill with the one that the current skill upgrade belongs to.
// Without an upgrade under way the answer is false.
bool IsSkillUpgrading(const Monster& card) {
  const Ref<EntityUpgrade> upgrade =
      EntityState::Instance->CurrentUpgrade(EntityCategories::MonsterSkill);
  return upgrade && std::ranges::any_of(card.Skills, [&](const Ref<BattleSkill>& skill) {
           return skill->EntityId() == upgrade->Parent()->ID;
         });
}

}  // namespace

// Unlike Search, this doesn't call Changed; a caller who wants the reset announced has to see to
// that.
void AuctionFilters::ResetFilters() {
  SortType = AuctionSortTypes::TimeAscending;
  Race = std::nullopt;
  Rarity = std::nullopt;
  SetSearch("");
}

void AuctionFilters::Search(const std::string& text) {
  SetSearch(text);
  Changed();
}

void AuctionFilters::SetSearch(const std::string& text) {
  SearchLabel = text;
  IsSearching = !text.empty();
  // Emptied before the test for an empty text, so that ending a search also removes what the last
  // one found.
  monsterFilters_.clear();
  skillFilters_.clear();
  // An empty text would be found in every name, and the lists would then hold all monsters and all
  // monster skills.
  if (!IsSearching) return;
  const std::string wanted = ToLower(text);
  for (const auto& [kind, monster] : GameDefinitions::Monsters) {
    if (IsNamed(monster->Labels, wanted)) monsterFilters_.push_back(kind);
  }
  for (const auto& [type, entity] : GameDefinitions::Entities) {
    // The category is tested first, because the type is turned into a skill below, which makes
    // sense only for entities of this category.
    if (entity->category == EntityCategories::MonsterSkill && IsNamed(entity->Labels, wanted)) {
      skillFilters_.push_back(BattleSkills(type));
    }
  }
}

Server::RequestAuctionSearch AuctionFilters::Request() const {
  // A race or rarity that isn't chosen goes out as the default value of its enum. A search text
  // that matches no name leaves both lists empty, just as no search does; only specific tells the
  // two apart.
  return {.monsterTypeFilters = monsterFilters_,
          .skillTypeFilters = skillFilters_,
          .sortCategory = SortType,
          .rarityFilter = Rarity->value_or(Rarities()),
          .raceFilter = Race->value_or(MonsterTypes()),
          .specific = IsSearching};
}

std::vector<Ref<Monster>> AuctionFilters::CardsToSell() const {
  std::vector<Ref<Monster>> cards;
  const auto& owned = CardInventoryState::Instance->GetMonsters(CardInventoryState::Group::Real);
  for (const auto& [id, card] : owned) {
    if (Includes(*card)) cards.push_back(card);
  }
  // Sorted after the filtering, so only the cards that remain are compared.
  Monster::Sort(cards, {.Sort1stType = OrderOfCards(SortType)});
  return cards;
}

/// A text that only skills have in their names leaves out no cards.
bool AuctionFilters::Includes(const Monster& card) const {
  const Ref<MonsterDefinition> definition = card.Definition();
  // These cards can't be offered whatever the filters say, so they go first. The test for a
  // missing definition has to stand before the one that reads it.
  if (!definition || definition->NonAuctionable || card.IsInSquad()) return false;
  // The first star reads the field, the second the chosen value, which may be read only because
  // *Race was tested before it.
  if (*Race && card.Race != **Race) return false;
  if (*Rarity && card.CardRarity != **Rarity) return false;
  const auto hasWantedSkill = [this](const Ref<BattleSkill>& skill) {
    const Ref<Entity> entity = skill->Entity();
    // A skill without an entity matches nothing.
    return entity && std::ranges::count(skillFilters_, BattleSkills(entity->Type)) > 0;
  };
  // One match is enough, by the card's kind or by one of its skills. If the text matched a monster
  // and a skill, another monster with that skill is included as well. The skills decide only when
  // the text matched some monster; with monsterFilters_ empty the first test already lets the card
  // through.
  const bool isWanted = monsterFilters_.empty() ||
                        std::ranges::count(monsterFilters_, card.CardId()) > 0 ||
                        std::ranges::any_of(card.Skills, hasWantedSkill);
  // The upgrade is looked up last, and only for cards that have passed the other tests.
  return isWanted && !IsSkillUpgrading(card);
}

void AuctionFilters::AdjustSorting() {
  SortFilterDialog::Ask<AuctionSortListView>(Strings::SORT_BY, Strings::NONE, sortItemViewPrefab,
                                             {this, [this](std::optional<int> type) {
                                                // There has to be an order: value() throws if the
                                                // answer is empty, whereas for race and rarity an
                                                // empty answer is a choice of its own.
                                                SortType = AuctionSortTypes(type.value());
                                                Changed();
                                              }});
}

void AuctionFilters::AdjustRaceFilter() {
  SortFilterDialog::Ask<RaceListView>(Strings::FILTER_BY_RACE, Strings::NONE, raceItemViewPrefab,
                                      {this, [this](std::optional<int> race) {
                                         // An empty answer takes the filter off. The new value is
                                         // stored before Changed, so that whoever hears of it
                                         // already finds it in Request and CardsToSell.
                                         Race = race ? std::optional(MonsterTypes(*race))
                                                     : std::nullopt;
                                         Changed();
                                       }});
}

void AuctionFilters::AdjustRarityFilter() {
  SortFilterDialog::Ask<RarityListView>(
      Strings::FILTER_BY_RARITY, Strings::NONE, rarityItemViewPrefab,
      {this, [this](std::optional<int> rarity) {
         Rarity = rarity ? std::optional(Rarities(*rarity)) : std::nullopt;
         Changed();
       }});
}

void AuctionFilters::OnSearchButtonPressed() {
  // The dialog starts with the present text. The filters stay as they are until it calls Search,
  // which rebuilds the lists and announces the change.
  DialogSystem::EnqueuePage(
      {GuiPageIdentifier::s_dialog_auction_search,
       AuctionSearchDialogParameters{.Text = SearchLabel,
                                     .OnConfirmPressed = {this, &AuctionFilters::Search}}});
}
