/*
 * Lets a snapping scroll view go round in a circle: a bookend lies at either end, and arriving
 * there jumps to the real page at the opposite end. Each late update publishes the count and index
 * of the real pages, which CarouselPips turns into a row of toggles.
 */
#include "ui/scrolling/Carousel.h"

#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Toggle.h"

MEMBERS(Carousel, autoScroll, ContentIndex, ContentCount)
MEMBERS(CarouselPips, carousel, pipPrefab)

namespace {

constexpr int kFirst = 1;  // after the bookend

}  // namespace

Carousel::Carousel() {
  EnableScroll = false;
  startingPage = kFirst;
}

void Carousel::OnDisable() {
  ScrollRectSnap::OnDisable();
  startingPage = kFirst;
}

void Carousel::OnLateUpdate() {
  ScrollRectSnap::OnLateUpdate();
  const int count = std::max(PageCount() - 2, 0);
  ContentCount = count;
  if (count == 0) return;
  // With 5 pages, count is 3: page 1 gives 0 and page 3 gives 2, while bookend 0 gives 2 and
  // bookend 4 gives 0.
  ContentIndex = (CurrentPage - 1 + count) % count;
  // Any movement starts the wait anew.
  restedFor_ = IsAtRest() ? restedFor_ + Clock::DeltaTime() : 0;
  if (autoScroll > 0 && restedFor_ >= autoScroll && count > 1) NextPage();
}

void Carousel::Arrived(int page) {
  const int last = PageCount() - 2;
  if (last < kFirst) return;
  if (page < kFirst) Jump(last);
  if (page > last) Jump(kFirst);
}

void CarouselPips::OnEnable() {
  CanvasGroup::LetTouchesThrough(Object());
  Listen(std::tie(carousel->ContentCount, carousel->ContentIndex), &CarouselPips::Refresh);
}

void CarouselPips::Refresh() {
  Transform& pips = GetTransform();
  while (pips.ChildCount() < carousel->ContentCount) SceneObject::Clone(*pipPrefab, pips);
  // Surplus pips are hidden, not destroyed, and a single page shows none.
  for (int i = 0; i < pips.ChildCount(); ++i) {
    SceneObject& pip = pips.Child(i).Object();
    pip.SetActive(i < carousel->ContentCount && carousel->ContentCount > 1);
    pip.Get<Toggle>()->on = i == carousel->ContentIndex;
  }
}
