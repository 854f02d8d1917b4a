/*
 * Guides the player in dragging one particular monster card onto one particular squad slot. Each
 * late update looks up card and slot afresh, locks the other cards and slots, places the
 * highlights and gives the guide's hand its two places. Once the card is found in the squad, End
 * unlocks everything, the phase step goes up and onPlaced fires. isPlaced_ then stops this work
 * until the phase is back at step 0.
 */
#include <algorithm>

#include "core/scenes/TransformUtils.h"
#include "engine/objects/Members.h"
#include "engine/world/BoxCollider2D.h"
#include "enums/Monsters.h"
#include "enums/SquadGridTypes.h"
#include "model/cards/Monster.h"
#include "squads/army/SquadDropHandler.h"
#include "squads/inventory/InventoryListView.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/GuidedProcess.h"
#include "tutorial/guide/GuideObjects.h"

namespace {

/// On the army page: the player shall drag one of his monsters to one place of the squad in sight,
/// and a hand shows him how. Nothing else can be dragged meanwhile, and no other place takes a
/// card. That the monster stands in a squad counts as a step.
class FTUEUnitTutorial : public Component {
 public:
  Handle<InventoryListView> cards;
  Handle<SceneObject> squadSlotParent;
  Monsters selectableMonster = Monsters::Adramelech;
  SquadGridTypes selectableSlot = SquadGridTypes::BackBottom;
  Handle<SceneObject> highlightPrefab;  ///< a template: on the card, and on the place
  SceneEvent<> onPlaced;

 protected:
  void OnEnable() override {
    // The phase may begin anew, although all is done.
    Listen(FTUEManager::ActivePhaseStep, [this](int step) {
      if (step == 0) isPlaced_ = hasScrolled_ = false;
    });
    if (FTUEManager::TestMode) StartTask(DropInTestMode());
  }
  void OnLateUpdate() override;
  // Leaving the page midway must give back the cards and slots that LetMove has locked.
  void OnDisable() override { End(); }

 private:
  bool IsMeant(const Ref<Card>& card) const;
  bool IsPlaced() const;
  void FindCard();
  void FindSlot();
  void Highlight(Handle<SceneObject>& highlight, const Handle<Component>& widget) const;
  TouchableArea::Place Over(const Handle<Component>& widget) const;
  void LetMove(bool all);
  Task DropInTestMode();
  void End();

  bool isPlaced_ = false, hasScrolled_ = false;
  Handle<Component> card_, slot_;
  Handle<SceneObject> cardHighlight_, slotHighlight_;
};
MEMBERS(FTUEUnitTutorial, cards, squadSlotParent, selectableMonster, selectableSlot,
        highlightPrefab, onPlaced)

bool FTUEUnitTutorial::IsMeant(const Ref<Card>& card) const {
  const auto monster = RefCast<Monster>(card);
  return monster && monster->CardId() == selectableMonster;
}

// Looks through the active card views of the squad whatever slot they are in, so a monster that
// stands there already ends the step in the first late update.
bool FTUEUnitTutorial::IsPlaced() const {
  return std::ranges::any_of(
      squadSlotParent->GetAllInChildren<CardView>(SceneObject::Inactive::Skipped),
      [this](const Handle<CardView>& view) { return IsMeant(view->Item()); });
}

/// In each frame, since lists take their time and use their views for other cards.
void FTUEUnitTutorial::OnLateUpdate() {
  if (isPlaced_) return;
  FindCard();
  FindSlot();
  // Needs card_ and slot_ of this very frame; while one is empty, nothing of its kind in the list
  // or squad can be used.
  LetMove(false);
  Highlight(cardHighlight_, card_);
  Highlight(slotHighlight_, slot_);
  GuideObjects& guide = *FTUEManager::Instance->GetUIBlocker().Get<GuideObjects>();
  guide.ShowAnimatedHand(Over(card_), Over(slot_));
  if (!IsPlaced()) return;
  // Comes before the step goes up: should a listener clear isPlaced_ in answer to the new step, a
  // later End would set it again.
  End();
  FTUEManager::Instance->IncrementCurrentPhaseStep(Name());
  onPlaced();
}

Task FTUEUnitTutorial::DropInTestMode() {
  co_await Seconds(GuidedProcess::kLongPause);
  // OnLateUpdate fills both handles, and it also notices the result of the drop, so nothing is
  // completed here.
  co_await Until([this] { return card_ && slot_; });
  slot_->Object().Get<SquadDropHandler>()->Drop(card_->Object(), {});
}

void FTUEUnitTutorial::End() {
  isPlaced_ = true;
  LetMove(true);
  Highlight(cardHighlight_, {});
  Highlight(slotHighlight_, {});
}

void FTUEUnitTutorial::FindCard() {
  const auto isMeant = [this](const Ref<Card>& card) { return IsMeant(card); };
  // Tried in each frame until ScrollTo gives true, and then no more, or the list would be pulled
  // back while the player moves it.
  if (!hasScrolled_) hasScrolled_ = cards->ScrollTo(isMeant);
  card_ = {};
  for (CardView& view : cards->Views()) {
    if (!card_ && IsMeant(view.Item())) card_ = view;
  }
}

void FTUEUnitTutorial::FindSlot() {
  slot_ = {};
  for (const auto& slot : squadSlotParent->GetAllInChildren<SquadDropHandler>()) {
    // An enabled collider tells the squad in sight from others that have a slot of the same
    // GridType.
    const bool isInSight = slot->Object().Get<BoxCollider2D>()->Enabled();
    if (!slot_ && isInSight && slot->GridType == selectableSlot) slot_ = slot;
  }
}

void FTUEUnitTutorial::LetMove(bool all) {
  for (CardView& view : cards->Views()) view.CanConfigure = all || card_ == &view;
  // Cards that are in the squad already are locked too, so they cannot be taken out during the
  // step.
  for (const auto& view : squadSlotParent->GetAllInChildren<CardView>()) view->CanConfigure = all;
  for (const auto& slot : squadSlotParent->GetAllInChildren<SquadDropHandler>()) {
    slot->SetEnabled(all || slot == slot_);
  }
}

// Keeps one clone of the template below the widget: it goes when the widget is empty or another
// one, and is made where none is left. An empty widget therefore just removes it.
void FTUEUnitTutorial::Highlight(Handle<SceneObject>& highlight,
                                 const Handle<Component>& widget) const {
  if (highlight && (!widget || !highlight->GetTransform().IsBelow(widget->GetTransform()))) {
    highlight->Destroy();
  }
  if (!highlight && widget)
    highlight = SceneObject::Clone(*highlightPrefab, widget->GetTransform());
}

// The rectangle is worked out whenever the place is asked for, so it follows a widget that moves,
// and gives nothing once the widget is gone, the card is placed or the page is disabled.
TouchableArea::Place FTUEUnitTutorial::Over(const Handle<Component>& widget) const {
  return {this, [this, widget]() -> std::optional<Rect> {
            if (!widget || isPlaced_ || !ActiveAndEnabled()) return {};
            return TransformUtils::CalculateScreenRect(widget->GetTransform());
          }};
}

}  // namespace
