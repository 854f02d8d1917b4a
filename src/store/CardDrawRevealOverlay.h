#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/objects/Bindable.h"
#include "model/store/StoreBundleDefinition.h"
#include "store/RevealableCard.h"
#include "ui/pages/GuiPageContent.h"

enum class GuiPageIdentifier : std::int32_t;
struct DragGesture;
namespace Server {
struct StoreBundlePurchaseResult;
struct UpdateInventoryState;
}  // namespace Server

/// Brings the cards of a pack, face down: the player opens the pack and turns them over, by touches
/// or with one swipe. Who does nothing sees it happen. It opens before the server has answered,
/// with StoreBundlePurchaseCallbackParameters.
class CardDrawRevealOverlay : public GuiPageContent {
 public:
  enum class CardDrawAnimPhase { OpenPackPhase, RevealCardsPhase, CompletedDraw };

  Handle<DynamicListView<RevealableCard>> cardGrid;
  // Seconds until an idle player gets help, and between two cards then.
  float autoOpenPackTimeout = 3, autoRevealTimeout = 3, timeBetweenCardFlips = 0.35f;

  Bindable<Ref<StoreBundleDefinition>> BundleDefinition;
  Bindable<bool> CardsLoaded;
  Bindable<bool> IsOpen;  ///< the pack
  Bindable<int> NumberOfCardsPurchased, NumberOfCardsRevealed;
  Bindable<ResourceAmount> CurrentResourceAmount;  ///< what is left of what it was paid with
  Bindable<std::string> NextStep;                  ///< what the button does

  /// The button, and the back key: all cards turn over, or the page closes.
  void GoOn();
  void OpenPack();
  /// One after the other; who asks again while they turn sees all at once.
  void RevealAll();

  /// Shows these cards, which the player may not have.
  void FilterCards(const std::vector<Ref<Card>>& cards);
  /// The next draw shows its monsters only.
  void FilterCardsByNew() { showOnlyNewMonsterCards_ = true; }

  // For the cards.
  void CardRevealed();
  /// Its face has been seen.
  void CardTurned();
  /// None turns over just now.
  bool CanShowCardDetails() const;
  std::vector<Ref<Card>> RevealedCards();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters& parameters) override;

 private:
  void OnStoreBundlePurchased(const Server::StoreBundlePurchaseResult& result);
  void OnUpdateInventoryState(const Server::UpdateInventoryState& update);
  void OnDrag(DragGesture& drag);
  void OnDialogsChanged();
  void Receive(const std::vector<std::string>& ids);
  void ShowDrawn(std::vector<Ref<Card>> cards);
  void ShowCards(const std::vector<Ref<Card>>& cards);
  void MakeRoom(int count);
  void ShowStock(Resources currency);
  void CleanUpCards();
  void ChangePhase(CardDrawAnimPhase phase);
  std::vector<Handle<RevealableCard>> Cards() const;
  bool IdleFor(float seconds) const;
  Task HelpIdlePlayer();
  Task RevealOneByOne();
  Task Complete();

  CardDrawAnimPhase phase_{};
  bool isLesson_ = false;  // an enforced tutorial gives the cards without a purchase
  bool showOnlyNewMonsterCards_ = false;
  double touched_ = 0;  // when the player did something last
  GuiPageIdentifier dialogBehind_{};
  bool isCovered_ = false;  // by the details of a card
  bool isRevealingAll_ = false;
};
