#pragma once

#include "definitions/Prerequisite.h"
#include "model/cards/Card.h"
#include "protocol/MonsterDefinitions.h"
#include "ui/lists/ManagedItemView.h"

class Commander;
class EntityUpgrade;
class Monster;
enum class Commanders : std::int32_t;
enum class MonsterTypes : std::int32_t;
enum class Monsters : std::int32_t;
enum class SquadGridTypes : std::int32_t;

/// Shows a monster or commander card, wherever there is one, and does what its buttons ask for. A
/// tap opens its details, or chooses it. It refreshes by itself when the player's cards, squads or
/// skills change.
///
///   { "template": "card_view" }
class CardView : public ManagedItemView<Ref<Card>> {
 public:
  /// What a tap does.
  enum class SelectionType { ShowInfo, Select };

  // What screens decide.
  SelectionType selectionType{};
  bool ShowLockedSkills = false;      ///< among the skills are those that come with later levels
  bool ShowsService = false;          ///< a commander's card says whom he serves
  Bindable<bool> CanConfigure{true};  // it may be dragged into squads
  Bindable<bool> DisableDialogs;      // no tap or button opens one
  Bindable<bool> InSquadView;         // it stands in a squad's slot
  Bindable<bool> IsSelected;          // chosen
  Bindable<bool> IsDisabled;
  Bindable<bool> IsInvalid;  // its slot isn't open to it

  // What the card is.
  Bindable<CardTypes> CardType;
  Bindable<bool> IsMonster, IsFake, IsSnapshot, IsAuctionCard, IsPlayers, IsFavourite, IsNew;
  Bindable<Rarities> Rarity;
  Bindable<float> LevelUpProgress;
  /// Made anew only when others are there.
  Bindable<std::vector<Ref<BattleSkill>>> Skills;

  // How it is.
  Bindable<float> StaminaCap, StaminaPercent;  // the latter from 0 to 1
  Bindable<bool> IsProducing;                  // troops
  Bindable<bool> LowStamina;
  Bindable<bool> LowPredictedStamina;  // by the end of the march that its squad view plans
  Bindable<DateTime> StaminaMaxTime, ProductionStartTime, ProductionEndTime;
  Bindable<std::string> MessageText;  // the one thing that matters most now
  Bindable<bool> MessageIsWarning;
  Bindable<bool> HasMessage;  // that the card itself shows: favourites have their star

  // Its squad.
  Bindable<bool> IsInSquad, AwayFromBase;
  Bindable<bool> CanModify;  // at home, and no troops are in production
  Bindable<int> SquadIndex;  // -1 without one
  Bindable<SquadStates> SquadState;
  Bindable<std::string> SquadName, BaseName;
  Bindable<SquadGridTypes> SquadGridType;  // its slot

  // Monsters only.
  Bindable<Monsters> Monster;
  Bindable<MonsterTypes> MonsterType;
  Bindable<int> SiegeCapability;
  Bindable<bool> NonAuctionable, IsVariant;
  Bindable<bool> SynthesisReady, SynthesisToUpdate;  // the card takes part, and will be improved
  Bindable<bool> CanSynthesis;                       // something can be done for its skills
  Bindable<Ref<EntityUpgrade>> CurrentUpgrade;       // of one of its skills
  Bindable<bool> IsResearching;
  Bindable<float> ResearchProgress;  // of that; 1 without any

  // Commanders only.
  Bindable<Commanders> Commander;
  Bindable<CommanderStates> CommanderState;  // Available for one who is locked no longer
  Bindable<std::vector<Prerequisite>> Prerequisites;
  Bindable<std::vector<Server::RaceAffinity>> Affinities;
  DictionaryWithNew<SquadGridTypes, Bindable<bool>> ValidSlots;
  Bindable<bool> CanReleaseCommander;

  Event<CardView&> _onSelected;   // tapped
  Event<CardView&> _onRefreshed;  // with a card

  void RefreshImmediate() override;

  void SetButton(SelectionType type) { selectionType = type; }
  void SetSelected(bool selected);
  void SetDisabled(bool disabled) { IsDisabled = disabled; }
  void SetInSquadView(bool inSquadView) { InSquadView = inSquadView; }
  /// Nothing else forbids to drag it into a squad.
  bool CanBeDragged() const;
  bool HasSkillEntity(const Entity& entity) const;

  // For buttons. While a request about the card is on its way, they do nothing.
  void OnSelected();
  void ShowInformationDialog();
  void ShowProductionDialog();
  void StartSynthesisWithCard();
  void SpeedupProduction();
  void SetFavourite(bool favourite);
  void ToggleFavourite() { SetFavourite(!IsFavourite); }
  void HireCommander();
  void ReleaseCommander();
  void QuickReleaseCommander();
  /// Asks the player first.
  void DiscardCard();

 protected:
  void OnEnable() override;
  ViewQueue* Manager() const override;

 private:
  void RefreshFigures();
  void RefreshSquad();
  void RefreshResearch();
  void RefreshMonster(const ::Monster* monster);
  void RefreshSkills(const ::Monster& monster, std::size_t slots);
  void RefreshSynthesis(const ::Monster* monster);
  void RefreshCommander(const ::Commander* commander);
  void RefreshMessage();
  void OnEntitiesUpdated(const std::vector<Ref<Entity>>& entities);
  Task RefreshLater(double seconds);

  Ref<Card> shown_;
  TaskHandle nextRefresh_;
};
