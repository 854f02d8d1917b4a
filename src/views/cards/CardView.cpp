/*
 * Copies the state of one card from the model into bindables, and turns taps and buttons into
 * dialogs and requests. Events about cards, squads and entities ask for a refresh;
 * RefreshImmediate then runs its helpers in a fixed order, because later ones read what earlier
 * ones left in Stats, IsMonster, SquadState or ResearchProgress. Stamina and research share one
 * timer, nextRefresh_, which brings the next refresh while either still moves. Replies to hiring
 * and discarding compare Item() with the card they were sent for, since the view may show another
 * by then.
 */
#include "views/cards/CardView.h"

#include <cmath>

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "definitions/MonsterDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/CardTypes.h"
#include "enums/CommanderStates.h"
#include "enums/Commanders.h"
#include "enums/Entities.h"
#include "enums/EntityCategories.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/LabelTypes.h"
#include "enums/MonsterTypes.h"
#include "enums/MonsterVariantTypes.h"
#include "enums/Monsters.h"
#include "enums/Rarities.h"
#include "enums/SquadGridTypes.h"
#include "enums/SquadStates.h"
#include "enums/Stats.h"
#include "enums/Strings.h"
#include "model/cards/CardDetailDialogParameters.h"
#include "model/cards/CardInventoryState.h"
#include "model/cards/MonsterSortParams.h"
#include "model/cards/Synthesis.h"
#include "model/cards/SynthesisParameters.h"
#include "model/entities/EntityPageParameters.h"
#include "model/entities/EntityState.h"
#include "model/squads/SquadState.h"
#include "net/ServerTime.h"
#include "texts/StringTable.h"
#include "ui/lists/VisibilityPageView.h"
#include "ui/pages/DialogSystem.h"
#include "views/cards/CardViewManager.h"
#include "views/cards/SacrificeQuestion.h"
#include "views/squads/SquadView.h"

MEMBERS(CardView, CanConfigure, DisableDialogs, InSquadView, IsSelected, IsDisabled, IsInvalid,
        CardType, IsMonster, IsFake, IsSnapshot, IsAuctionCard, IsPlayers, IsFavourite, IsNew,
        Rarity, LevelUpProgress, Skills, StaminaCap, StaminaPercent, LowStamina,
        LowPredictedStamina, StaminaMaxTime, ProductionStartTime, ProductionEndTime, IsProducing,
        MessageText, MessageIsWarning, HasMessage, IsInSquad, AwayFromBase, CanModify, SquadIndex,
        SquadState, SquadName, BaseName, SquadGridType, Monster, MonsterType, SiegeCapability,
        NonAuctionable, IsVariant, SynthesisReady, SynthesisToUpdate, CanSynthesis, CurrentUpgrade,
        IsResearching, ResearchProgress, Commander, CommanderState, Prerequisites, Affinities,
        ValidSlots, CanReleaseCommander, OnSelected, ShowProductionDialog, StartSynthesisWithCard,
        SpeedupProduction, SetFavourite, HireCommander, ReleaseCommander, QuickReleaseCommander,
        DiscardCard, SetInSquadView)
ENUM_MEMBERS(CardView::SelectionType, ShowInfo, Select)

namespace {

float Setting(GlobalSettings setting) { return GameDefinitions::GlobalSettingAsFloat(setting); }

/// The experience that the next level takes.
float ExperienceToLevelUp(float level) {
  using enum GlobalSettings;
  // With a buffer of 10, a base of 2 and an order of 2, level 3 takes 10 + 2 * 9 = 28. Halves go
  // to the even neighbour.
  return RoundToEven(Setting(CardLevelUpBuffer) +
                     Setting(CardLevelUpBase) * std::pow(level, Setting(CardLevelUpOrder)));
}

bool HasCommanderHouse() {
  // A house that is missing and one still at level 0 both count as none.
  const Ref<Entity> house = EntityState::Instance->EntitiesByType[Entities::CommanderHouse];
  return house && house->Level >= 1;
}

// Leading a squad is tested first and so hides the commander's own state. Whatever is not named
// here reads as locked.
Strings ServiceOf(CommanderStates state, bool leadsSquad) {
  using enum CommanderStates;
  return leadsSquad           ? Strings::COMMANDER_LEADS
         : state == Hired     ? Strings::COMMANDER_FREE
         : state == Releasing ? Strings::COMMANDER_LEAVES
         : state == Available ? Strings::COMMANDERS_TO_HIRE
                              : Strings::COMMANDER_LOCKED;
}

// A list that shows pages gives the cards of all its pages; other lists give their items as they
// are.
std::vector<Ref<Card>> CardsOf(const DynamicListView<CardView>& list) {
  const auto* pages = dynamic_cast<const VisibilityPageView<CardView>*>(&list);
  return pages ? pages->AllItems : list.Items();
}

}  // namespace

ViewQueue* CardView::Manager() const { return CardViewManager::Instance.get(); }

void CardView::OnEnable() {
  ManagedItemView::OnEnable();
  Listen(EntityState::EntitiesUpdated, &CardView::OnEntitiesUpdated);
  Listen(SquadState::_onUpdateSquadStates, &CardView::Refresh);
  Listen(CardInventoryState::_onUpdateInventoryState, &CardView::Refresh);
  // The stamina on arrival depends on the march that the squad view plans, so a change there must
  // refresh the card too. The squad view is looked up when this view is enabled.
  if (const auto squad = Object().GetInParents<SquadView>()) {
    Listen(squad->TimesToDestinationValid.Changed, &CardView::Refresh);
  }
}

// The order matters. RefreshFigures fills Stats for the commander's level and the message,
// RefreshResearch may replace the timer that RefreshFigures started, RefreshMonster puts a
// variant's texts over those of the card, and RefreshMessage reads the results of the others.
void CardView::RefreshImmediate() {
  // Whatever still changes with time starts a new timer below, so the old one must not fire as
  // well.
  nextRefresh_.Stop();
  const Ref<Card>& card = Item();
  // Another card may lack entries that the last one had, and those would linger. For the same card
  // the entries stay and are merely overwritten.
  if (card != shown_) {
    BindingUtils::ClearValues(Labels);
    BindingUtils::ClearValues(Stats);
    BindingUtils::ClearValues(Images);
    BindingUtils::ClearValues(ValidSlots);
    shown_ = card;
  }
  // Without a card just the skills are emptied. Plain bindables such as Rarity keep their last
  // values, and _onRefreshed is not raised.
  if (!card) {
    Skills.SetListValue({});
    return;
  }
  PopulateImages(card->Images);
  PopulateLabels(card->Labels);
  CardType = card->GetCardType();
  IsMonster = CardType == CardTypes::Monster;
  IsFake = card->IsFake;
  IsSnapshot = card->IsSnapshot;
  IsAuctionCard = card->IsAuctionCard;
  IsPlayers = card->IsPlayers();
  IsFavourite = card->IsFavourite;
  IsNew = card->IsNew;
  Rarity = card->CardRarity;
  ProductionStartTime = card->ProductionStartTime;
  ProductionEndTime = card->ProductionEndTime;
  IsProducing = card->TroopsInProduction() != 0;

  RefreshFigures();
  RefreshSquad();
  RefreshResearch();
  RefreshMonster(dynamic_cast<const ::Monster*>(card.get()));
  RefreshCommander(dynamic_cast<const ::Commander*>(card.get()));
  RefreshMessage();
  _onRefreshed(*this);
}

void CardView::RefreshFigures() {
  Card& card = *Item();
  // Brings the stamina up to date before it is copied below.
  card.UpdateStaminaValue();
  // Fractions are cut off, so a stamina of 41.9 shows as 41 and a point counts once it is
  // complete.
  for (const auto& [stat, value] : card.Stats) Stats[stat] = std::floor(value);
  // A card in an auction shows the default stamina, which then also serves as its cap. It thus
  // counts as full, is never low and needs no timer.
  if (card.IsAuctionCard) Stats[::Stats::Stamina] = Setting(GlobalSettings::DefaultStamina);
  const float stamina = Stats[::Stats::Stamina];
  StaminaCap = card.IsAuctionCard ? stamina : card.StaminaCap();
  // A cap of zero counts as full, which also avoids dividing by it.
  StaminaPercent = StaminaCap > 0 ? stamina / StaminaCap : 1;
  LowStamina = !card.IsAuctionCard && stamina <= Setting(GlobalSettings::LowStaminaThreshold);
  StaminaMaxTime = card.StaminaMaxTime;
  const auto squad = Object().GetInParents<SquadView>();
  // Less than one whole point left on arrival counts as too little. Outside a squad view, or when
  // the march takes no stamina, this stays false.
  LowPredictedStamina =
      squad && squad->MovementUsesStamina() &&
      card.PredictStaminaOnArrival(squad->RemainingMovement(), squad->TimeLeftToDestination) < 1;
  // Wakes up when about one more point has come: 90000 milliseconds a point make 90 seconds. Full
  // and fake cards have nothing to wait for.
  if (!card.IsFake && StaminaPercent < 1) {
    nextRefresh_ = StartTask(RefreshLater(double(card.MillisecondsPerStaminaPoint()) / 1000));
  }

  // Levels below 1 count as 1. If 900 are needed, 450 points of experience give a progress of 0.5.
  const float needed = ExperienceToLevelUp(std::max(1.0f, card.Stats[::Stats::Level]));
  LevelUpProgress = needed > 0 ? Stats[::Stats::Experience] / needed : 1;
}

// The handle is emptied before Refresh because RefreshImmediate stops whatever task it holds, and
// that would be this one.
Task CardView::RefreshLater(double seconds) {
  co_await Seconds(seconds);
  nextRefresh_ = {};  // this task goes on
  Refresh();
}

void CardView::RefreshSquad() {
  const Card& card = *Item();
  const Ref<Squad> squad = card.Squad();
  IsInSquad = bool(squad);
  SquadIndex = card.SquadIndex();
  SquadState = card.State();
  SquadName = squad ? squad->SquadOrCommanderName() : "";
  BaseName = card.BaseName();
  SquadGridType = squad ? squad->GetCardSlot(card.InventoryId) : SquadGridTypes();
  AwayFromBase = card.AwayFromBase();
  // A commander has no troops of his own in production, but he can't be changed while any in his
  // squad are. For a monster its own IsProducing decides.
  const bool leadsProduction =
      squad && !IsMonster && squad->GetTroopCountWithProduction().inProduction > 0;
  CanModify = !AwayFromBase && !IsProducing && !leadsProduction;
  const Ref<SquadStateDefinition> state = GameDefinitions::SquadStateDefinitions[SquadState];
  Labels[LabelTypes::State] = state ? definitions::GetString(state->Labels, LabelTypes::State) : "";
}

/// None for a commander.
void CardView::RefreshMonster(const ::Monster* monster) {
  // Without a monster the fields up to IsVariant still get neutral values, so that a view that
  // showed a monster before does not keep them.
  const Ref<MonsterDefinition> definition = monster ? monster->Definition() : nullptr;
  Monster = monster ? monster->CardId() : Monsters::TestBugMonster;
  MonsterType = definition ? definition->MonsterType : MonsterTypes::TypeNone;
  NonAuctionable = definition && definition->NonAuctionable;
  RefreshSynthesis(monster);
  IsVariant = definition && definition->IsVariant();
  if (!monster) return;

  const Ref<Squad> squad = monster->Squad();
  // The squad's figure for this monster goes first; when it is zero, the monster's own is taken.
  const int inSquad = squad ? squad->CardSiegeCapability()[monster->InventoryId] : 0;
  SiegeCapability = inSquad ? inSquad : monster->GetSiegeCapability();
  RefreshSkills(*monster, definition ? definition->Skills.size() : 0);
  if (!definition) return;
  const auto variant = GameDefinitions::MonsterVariantTypes[definition->Variant];
  // Populated after the card's own texts and images, so that those of the variant are written
  // last.
  if (IsVariant && variant) {
    PopulateLabels(variant->Labels);
    PopulateImages(variant->Images);
  }
}

// The monster's own skills come first. With ShowLockedSkills the rest, up to the given number of
// slots, is taken from a fake monster that has them: with 2 of 4 owned, its skills at index 2 and
// 3 are added.
void CardView::RefreshSkills(const ::Monster& monster, std::size_t slots) {
  std::vector<Ref<BattleSkill>> skills = monster.Skills;
  const std::size_t own = skills.size();
  if (ShowLockedSkills && own < slots) {
    const std::vector<Ref<BattleSkill>>& present = *Skills;
    // A full list that begins with the same skill objects is still right, so no further fake
    // monster is made. Owning none must not pass here, as an empty range equals the start of any
    // list, even that of another monster.
    if (own > 0 && present.size() == slots &&
        std::equal(skills.begin(), skills.end(), present.begin())) {
      return;
    }
    // The fake must have at least as many skills as the monster owns, since its list is read from
    // that index on.
    const Ref<::Monster> complete = CardInventoryState::Instance->AddFakeMonster(monster);
    skills.insert(skills.end(), complete->Skills.begin() + std::ptrdiff_t(own),
                  complete->Skills.end());
  }
  // The mark follows the card shown, so locked skills taken from the fake monster are not marked
  // as fake on a real card. It is written to the shared skill objects, not to copies.
  for (const Ref<BattleSkill>& skill : skills) skill->IsFake = monster.IsFake;
  Skills.SetListValue(std::move(skills));
}

void CardView::RefreshSynthesis(const ::Monster* monster) {
  CanSynthesis = monster && !monster->IsSnapshot &&
                 (Synthesis::CanEnhance(*monster) || Synthesis::CanAcquire(*monster, false));

  // False without a monster, which lets the lines below go without checks of their own.
  auto any = [&](bool BattleSkill::*flag) {
    return monster &&
           std::ranges::any_of(monster->Skills, [&](const auto& skill) { return (*skill).*flag; });
  };
  const bool isReady = any(&BattleSkill::IsSynthesisReady);
  // Promotion is considered once no skill is ready and all are maxed. If it is possible then, both
  // flags are true; if it is not, both are false, whatever the skills say about updates.
  const bool promotes = !isReady && monster && Synthesis::AllSkillsMaxed(*monster);
  const bool canPromote = promotes && Synthesis::CanPromote(*monster);
  SynthesisReady = isReady || canPromote;
  SynthesisToUpdate = promotes ? canPromote : any(&BattleSkill::IsSynthesisToUpdate);
}

void CardView::RefreshResearch() {
  const Ref<EntityUpgrade> upgrade =
      EntityState::Instance->CurrentUpgrade(EntityCategories::MonsterSkill);
  float progress = 1;
  // The current upgrade may belong to another card's skill; progress then stays at 1, which stands
  // for no research.
  if (upgrade && HasSkillEntity(*upgrade->Parent())) {
    const double length = (upgrade->EndTime - upgrade->StartTime).TotalSeconds();
    const double left = (upgrade->EndTime - ServerTime::CurrentTime()).TotalSeconds();
    // Of 600 seconds with 150 left, 1 - 150 / 600 = 0.75 is done. When no time is left, progress
    // stays at 1 and the research counts as over.
    if (length > 0 && left > 0) {
      progress = float(1 - left / length);
      // Takes the place of the stamina timer; the refresh it brings updates stamina as well. It
      // comes after a hundredth of the length, 6 seconds for 600, but no sooner than after one.
      nextRefresh_.Stop();
      nextRefresh_ = StartTask(RefreshLater(std::max(1.0, length / 100)));
    }
  }
  CurrentUpgrade = progress < 1 ? upgrade : nullptr;
  ResearchProgress = progress;
  IsResearching = progress < 1;
}

/// None for a monster.
void CardView::RefreshCommander(const ::Commander* commander) {
  Commander = commander ? commander->CardId() : Commanders::TestCommander;
  const Card& card = *Item();
  Prerequisites = card.Prerequisites;
  // The card may still say Locked although the commander's own check no longer does. Only the view
  // shows him as available; the card is left as it is.
  const bool isOpen =
      card.CommanderState == CommanderStates::Locked && commander && !commander->IsLocked();
  CommanderState = isOpen ? CommanderStates::Available : card.CommanderState;
  CanReleaseCommander = commander && !commander->IsFake && HasCommanderHouse();
  const Ref<CommanderDefinition> definition = commander ? commander->Definition() : nullptr;
  if (!definition) {
    // A monster also gets here, and its skills, just set by RefreshMonster, must stay.
    if (commander) Skills.SetListValue({});
    return Affinities.SetListValue({});
  }

  BindingUtils::Populate(ValidSlots, definition->ValidSlots);
  std::vector<Server::RaceAffinity> affinities;
  for (const auto& [race, affinity] : definition->Affinity) {
    affinities.push_back({.race = race, .affinity = affinity});
  }
  Affinities = affinities;
  const int level = ToInt(*Stats[::Stats::Level]);
  const Ref<Entity> skill = Skills->size() == 1 ? Skills->front()->Entity() : nullptr;
  // Keeps the present skill while its type and level still fit, so that the list is not replaced
  // at every refresh. When the commander rises from level 5 to 6, the levels differ and a new one
  // is made.
  if (skill && skill->Type == definition->Skill && skill->Level == level) return;
  Skills = {New<BattleSkill>(definition->Skill, level, 0, 0, commander->IsFake)};
}

void CardView::RefreshMessage() {
  using enum SquadStates;
  // The first case that holds wins: what the squad does comes before production, then stamina,
  // then research. Stamina matters only for real monsters that could march, and running out on the
  // way comes before being low now.
  const SquadStates state = SquadState;
  const bool marches = IsMonster && !IsFake && !IsSnapshot && !IsProducing;
  const bool isLevelUp = Stats[::Stats::StatPoints] > 0;
  const Strings warning = state == Deploying               ? Strings::SQUAD_STATE_DEPLOYING
                          : state == Reinforcing           ? Strings::SQUAD_STATE_REINFORCING
                          : state == Returning             ? Strings::SQUAD_STATE_RETURNING
                          : IsMonster && IsProducing       ? Strings::PRODUCTION
                          : marches && LowPredictedStamina ? Strings::INSUFFICIENT_STAMINA
                          : marches && LowStamina          ? Strings::CARD_LOW_STAMINA
                          : ResearchProgress < 1           ? Strings::SYNTHESIS_RESEARCHING
                                                           : Strings::NONE;
  // Points to spend push any warning aside, even that of a squad on its way back.
  MessageIsWarning = !isLevelUp && warning != Strings::NONE;
  MessageText = isLevelUp          ? StringTable::GetString(Strings::LEVEL_UP)
                : MessageIsWarning ? StringTable::GetString(warning)
                : IsFavourite      ? StringTable::GetString(Strings::BUTTON_FAVOURITE)
                                   : "";
  const bool isOwn = !IsFake && !IsSnapshot && !IsAuctionCard;
  // A level-up counts as a message only on the player's own card; on a fake, snapshot or auction
  // card the text is set but HasMessage stays false.
  HasMessage = MessageIsWarning || (isLevelUp && isOwn);
  // The service line is for commanders and gives way to a warning or level-up. It does replace the
  // favourite text, which does not set HasMessage.
  if (!ShowsService || IsMonster || HasMessage) return;
  MessageText = StringTable::GetString(ServiceOf(CommanderState, IsInSquad));
  HasMessage = true;
}

bool CardView::HasSkillEntity(const Entity& entity) const {
  return Item() && std::ranges::any_of(Item()->Skills, [&](const Ref<BattleSkill>& skill) {
           return skill->EntityId() == entity.ID;
         });
}

// Updates may concern entities that have nothing to do with this card, so it refreshes only if one
// of its skills is among them.
void CardView::OnEntitiesUpdated(const std::vector<Ref<Entity>>& entities) {
  if (std::ranges::any_of(entities, [this](const auto& one) { return HasSkillEntity(*one); })) {
    Refresh();
  }
}

void CardView::SetSelected(bool selected) {
  // While a request is on its way the choice stays as it was.
  if (!NetworkBusy) IsSelected = selected;
}

// Being away from base forbids dragging only out of a squad's slot; elsewhere this check lets it
// pass.
bool CardView::CanBeDragged() const {
  return Item() && selectionType != SelectionType::Select && CanConfigure && !IsDisabled &&
         !(InSquadView && AwayFromBase);
}

void CardView::OnSelected() {
  if (selectionType == SelectionType::Select) {
    SetSelected(!IsSelected);
  } else {
    ShowInformationDialog();
  }
  // Raised in both modes, and also when a busy card ignored the tap, so listeners should read
  // IsSelected rather than assume that it changed.
  _onSelected(*this);
}

void CardView::ShowInformationDialog() {
  if (!Item() || NetworkBusy || DisableDialogs) return;
  CardDetailDialogParameters parameters = InSquadView ? CardDetailDialogParameters::InSquad(Item())
                                                      : CardDetailDialogParameters{.Card = Item()};
  parameters.IsEditable = !Item()->IsFake;
  const auto list = Object().GetInParents<DynamicListView<CardView>>();
  // Outside a squad the dialog also gets the list around this card. It is passed as a function, so
  // the cards are read when the dialog asks for them and not now.
  if (!InSquadView && list) {
    parameters.Cards = {list.get(), [list] { return CardsOf(*list); }};
  }
  parameters.Show();
}

void CardView::ShowProductionDialog() {
  // Fake cards and snapshots are refused along with busy ones.
  if (!Item() || NetworkBusy || DisableDialogs || Item()->IsFake || Item()->IsSnapshot) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_monster_production,
                          CardDetailDialogParameters{.Card = Item(), .InSquadView = InSquadView}});
}

void CardView::StartSynthesisWithCard() {
  const Ref<::Monster> monster = RefCast<::Monster>(Item());
  if (!monster || DisableDialogs) return;
  SynthesisParameters{.Card = monster}.Show();
}

void CardView::SpeedupProduction() {
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_speedup, TroopProductionSpeedupParameters{Item()}});
}

void CardView::SetFavourite(bool favourite) {
  if (Item()) Item()->SetFavourite(favourite);
}

void CardView::HireCommander() {
  const Ref<::Commander> commander = RefCast<::Commander>(Item());
  if (!commander) return;
  // Once hired, the commander is looked up in the inventory by his type and replaces the card on
  // offer, unless the view has moved on to another card or none is found.
  commander->Hire({this, [this, commander] {
                     const auto hired =
                         CardInventoryState::Instance->GetCommanderByType(commander->CardId());
                     if (hired && Item() == commander) SetItem(hired);
                   }});
}

void CardView::ReleaseCommander() {
  if (const auto commander = RefCast<::Commander>(Item())) commander->Release(false);
}

void CardView::QuickReleaseCommander() {
  if (const auto commander = RefCast<::Commander>(Item())) commander->Release(true);
}

void CardView::DiscardCard() {
  const Ref<Card> card = Item();
  if (!card || NetworkBusy) return;
  AskToSacrifice({card},
                 {this, [this, card] {
                    // Runs once the player has agreed. The details page closes first, then the
                    // card is marked as busy, which must happen before the request leaves so that
                    // its reply can undo it.
                    DialogSystem::CloseCurrentPage(GuiPageIdentifier::s_dialog_monster_details);
                    card->NetworkUpdateRequested();
                    CardInventoryState::Instance->RequestDiscardCards(
                        {card->InventoryId},
                        // The page may be unloaded by then, but the card must be free again.
                        {kNoOwner, [view = Handle<CardView>(this), card](bool isGone) {
                           // Done whether or not the card is gone, or it would stay busy after a
                           // refusal. The view is emptied only if it still exists and still shows
                           // this card.
                           card->NetworkUpdateReceived();
                           if (isGone) TellGainedSouls({card});
                           if (isGone && view && view->Item() == card) view->SetItem({});
                         }});
                  }});
}
