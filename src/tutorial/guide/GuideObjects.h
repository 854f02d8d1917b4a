#pragma once

#include "tutorial/guide/FTUEHandController.h"
#include "tutorial/guide/GuideSpeech.h"
#include "tutorial/guide/Shade.h"
#include "tutorial/guide/TouchableArea.h"
#include "ui/widgets/AnimateBetweenPoints.h"

/// Covers the pages while a tutorial leads the player, and points and speaks to him. It catches all
/// touches but those on what is lit. FTUEManager makes it of the template "tutorial_cover".
class GuideObjects : public Component {
 public:
  Handle<Graphic> blocker;
  Handle<Shade> shade;
  Handle<TouchableArea> touchable;
  Handle<SlidableArea> slidable;
  Handle<FTUEHandController> hand;
  Handle<AnimateBetweenPoints> draggingHand;
  /// Two that stay until they are removed, and one that the player taps to go on.
  Handle<GuideSpeech> speech, otherSpeech, advanceSpeech;

  /// The player can use the pages below.
  void LetTouchesThrough(bool through) { blocker->catchesTouches = !through; }

  /// The player shall touch this: a hand points at it.
  void ShowTouchableArea(const std::string& element);
  void ShowTouchableArea(const TouchableArea::Place& place);
  /// The player shall only see this: touches on it do nothing.
  void ShowElement(const std::string& element);
  /// The player shall move that slider to so much of its length.
  void ShowSlidableArea(const std::string& element, float part);
  /// A hand goes from one place to the other, again and again.
  void ShowAnimatedHand(const TouchableArea::Place& from, const TouchableArea::Place& to);
  /// Nothing is lit any more, and no hand is seen.
  void RemoveButtonHighlight();
  void RemoveStaticPUD();
  /// Nothing is left of what the steps of a phase have shown.
  void Clear();

 protected:
  void OnLateUpdate() override;

 private:
  void ShowDrag();

  bool points_ = false;  // the hand, at what is lit
  TouchableArea::Place dragFrom_, dragTo_;
  const TouchableArea::Place explanation_ = TouchableArea::Over("ftue/explanation");
};
