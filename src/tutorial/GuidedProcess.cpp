/*
 * Supplies the waits that tutorial steps are built of, and the table in which a step is found by
 * its command's type. A step looks up elements by name, lights them through the guide and polls
 * until the player or the game has done something. WayBack runs inside those polls and frees the
 * interface when the target stays out of reach too long. GuidedSteps objects fill the table as
 * they are constructed, and Find reads it.
 */
#include "tutorial/GuidedProcess.h"

#include <limits>
#include <map>
#include <sstream>

#include "engine/language/Format.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/guide/GuideObjects.h"
#include "ui/pages/UIElementRepository.h"

GuideObjects& GuidedProcess::Guide() {
  GuideObjects& guide = *FTUEManager::Instance->GetUIBlocker().Get<GuideObjects>();
  const Callback<void()> clear{&guide, &GuideObjects::Clear};
  // Removed before it is added, so that the guide is cleared once at the end of the phase, however
  // many steps have asked for it.
  processor.OnCleanUp -= clear;
  processor.OnCleanUp += clear;
  return guide;
}

namespace {

/// What the player shall do can go out of his reach: somebody else takes the tile, and its page
/// closes. After a while he can use everything, to get there again.
class WayBack {
 public:
  explicit WayBack(FTUEGuidedPhase& phase) : phase_(phase) {}

  /// In each frame.
  void Follow(bool isInReach) {
    // Close also renews the timer, so the 15 seconds count from the last frame in which the target
    // was in reach, not from the start of the step.
    if (isInReach) Close();
    const bool isCaught = FTUEManager::Instance->IsUIOverlayWanted() && !phase_.AllowUIPassthrough;
    if (isCaught && isLate_()) Open(true);
  }
  void Close() {
    isLate_ = phase_.Timer(GuidedProcess::kTimeoutDelay);
    // Takes back only its own opening; without one, the overlay stays as others have set it.
    if (isOpen_) Open(false);
  }

 private:
  void Open(bool open) {
    isOpen_ = open;
    phase_.SetFree(open);
    FTUEManager::Instance->SetUIOverlay(true, open);
  }

  FTUEGuidedPhase& phase_;
  FTUEGuidedPhase::IsOver isLate_ = phase_.Timer(GuidedProcess::kTimeoutDelay);
  bool isOpen_ = false;
};

// Listens from its construction on, so it is made before the area is shown. The flag keeps a touch
// that comes between two polls.
struct PlayersTouch : Trackable {
  explicit PlayersTouch(TouchableArea& area) {
    area.Touched += {this, [this] { hasHappened = true; }};
  }
  bool hasHappened = false;
};

}  // namespace

Task GuidedProcess::LookForElement(std::string name, float seconds) {
  element = nullptr;
  const auto isOver = processor.Timer(std::max(seconds, 0.0f));
  co_await Until([&] {
    if (isOver()) return true;
    element = UIElementRepository::GetNamedElement(name);
    return bool(element);
  });
}

Task GuidedProcess::WaitForSceneElement(std::string name, float seconds) {
  // LookForElement would take a negative time as zero, so "for ever" becomes infinity first.
  if (seconds < 0) seconds = std::numeric_limits<float>::infinity();
  // With LacksPage, even an endless wait is cut: the smaller of infinity and 5 is 5 seconds, and
  // the usual 15 become 5 as well.
  co_await LookForElement(name, FTUEManager::LacksPage ? std::min(seconds, kLongPause) : seconds);
  if (!element) throw std::runtime_error(instruction.sceneElementName + " missing");
}

Task GuidedProcess::WaitForActiveElement() {
  co_await WaitForSceneElement();
  WayBack wayBack(processor);
  co_await Until([&] {
    // Looked up anew in each pass, since the element found at first may have been replaced. The
    // last pass calls Follow with true, which closes the way back, so no Close is needed after the
    // loop.
    element = UIElementRepository::GetNamedElement(instruction.sceneElementName);
    wayBack.Follow(ElementIsActive());
    return ElementIsActive();
  });
}

Task GuidedProcess::WaitForOutcome(std::function<bool()> hasCome) {
  WayBack wayBack(processor);
  co_await Until([&] {
    // Nothing counts as in reach here, so the timer simply runs on. If everything was opened
    // meanwhile, the Close after the loop takes that back.
    wayBack.Follow(false);
    return hasCome();
  });
  wayBack.Close();
}

void GuidedProcess::ReportElement() const {
  processor.AddStepContent(instruction.sceneElementName);
}

Task GuidedProcess::WaitForPlayer(std::function<bool()> isDone, float testPause) {
  const auto isOver = processor.Timer(testPause);
  co_await Until([&] { return isDone() || (FTUEManager::TestMode && isOver()); });
}

Task GuidedProcess::WaitForPlayer(std::function<bool()> isDone, const TouchableArea& area,
                                  float testPause) {
  WayBack wayBack(processor);
  const auto follow = [&] {
    wayBack.Follow(area.lit->Object().ActiveInHierarchy());
    return isDone();
  };
  // The way back is followed inside the condition, so that it is polled along with the player's
  // progress.
  co_await WaitForPlayer(follow, testPause);
  wayBack.Close();
}

/// In FTUEManager::TestMode the area is touched by itself.
static constexpr float kUntilTouched = -1;

Task GuidedProcess::WaitForTouch() {
  GuideObjects& guide = Guide();
  const PlayersTouch touch(*guide.touchable);
  guide.ShowTouchableArea(instruction.sceneElementName);
  // The inner wait ends with a touch or with the loss of the element. After a loss, the next round
  // gives a successor 15 seconds to appear under the same name.
  while (!touch.hasHappened) {
    co_await LookForElement(instruction.sceneElementName, kTimeoutDelay);
    if (!element) break;
    co_await WaitForPlayer([&] { return touch.hasHappened || !element; }, *guide.touchable,
                           kUntilTouched);
  }
  guide.RemoveButtonHighlight();
  // The touch may itself have closed or rebuilt the page, so the name is looked up once more for
  // whoever uses the element next.
  element = UIElementRepository::GetNamedElement(instruction.sceneElementName);
}

Task GuidedProcess::WaitForTouch(TouchableArea::Place place) {
  GuideObjects& guide = Guide();
  const PlayersTouch touch(*guide.touchable);
  guide.ShowTouchableArea(place);
  co_await WaitForPlayer([&] { return touch.hasHappened; }, *guide.touchable, kUntilTouched);
  guide.RemoveButtonHighlight();
}

std::vector<std::string> GuidedProcess::Names() const {
  std::vector<std::string> names;
  std::istringstream joined(instruction.sceneElementName);
  // Blanks are kept: "card, slot" gives "card" and " slot". An empty string gives no names at all.
  for (std::string name; std::getline(joined, name, ',');) names.push_back(name);
  return names;
}

std::vector<std::string> GuidedProcess::Names(std::size_t count) const {
  std::vector<std::string> names = Names();
  if (names.size() != count) {
    throw std::runtime_error(Format("IncorrectNumberOfElements:{0}", names.size()));
  }
  return names;
}

namespace {

std::map<FTUECommandTypes, GuidedSteps::Step>& AllSteps() {
  // Made at first use, because GuidedSteps objects in other files may be constructed before this
  // file's own statics.
  static std::map<FTUECommandTypes, GuidedSteps::Step> steps;
  return steps;
}

}  // namespace

GuidedSteps::GuidedSteps(std::initializer_list<std::pair<FTUECommandTypes, Step>> steps) {
  // An entry that exists already is kept, so each type should be announced in one place: the order
  // of construction across files isn't fixed.
  AllSteps().insert(steps.begin(), steps.end());
}

GuidedSteps::Step GuidedSteps::Find(FTUECommandTypes type) {
  const auto found = AllSteps().find(type);
  return found == AllSteps().end() ? nullptr : found->second;
}
