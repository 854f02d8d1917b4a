// Small helps beside scroll views.
#include "engine/animation/Curve.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/ScreenRay.h"
#include "engine/widgets/ScrollView.h"
#include "ui/lists/DynamicListViewBase.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/scrolling/ScrollRectSnap.h"

namespace {

/// The list stands where it stood when its page was hidden, once it is filled again.
class ScrollRectPersistentPosition : public Component {
 public:
  Handle<DynamicListViewBase> listView;

 protected:
  void OnDisable() override {
    if (listView) listView->SaveScrollPosition();
  }
};
MEMBERS(ScrollRectPersistentPosition, listView)

/// On a wheel: the entry that the player clicks comes to the middle.
class ScrollRectClicks : public Component, public PointerClickHandler {
 public:
  void OnPointerClick(PointerEventData& data) override {
    ScrollRectSnap& wheel = *Object().Get<ScrollRectSnap>();
    const Transform& entries = *Object().Get<ScrollView>()->content;
    for (int i = 0; i < entries.ChildCount(); ++i) {
      const std::optional<int> page = wheel.PageOf(entries.Child(i));
      if (page && ScreenRay(data.position, *this).Hits(*entries.Child(i).AsRect())) {
        return wheel.SetPage(*page);
      }
    }
  }
};
MEMBERS(ScrollRectClicks)

/// Whenever it is hidden, the scroll view goes to where it shall open the next time.
class ScrollRectReset : public Component {
 public:
  std::optional<float> horizontalPosition, verticalPosition;

 protected:
  void OnDisable() override {
    const Handle<ScrollView> view = Object().Get<ScrollView>();
    if (horizontalPosition) view->SetHorizontalPosition(*horizontalPosition);
    if (verticalPosition) view->SetVerticalPosition(*verticalPosition);
  }
};
MEMBERS(ScrollRectReset, horizontalPosition, verticalPosition)

/// The scroll view stands at its beginning when its page is opened, and where it stood when the
/// page comes back. From there it goes to the entry to which somebody leads the player.
class OpensAtTop : public GuiPageContent {
 protected:
  void OnShow(const GuiPageParameters&) override {
    const Handle<DynamicListViewBase> list = Object().Get<DynamicListViewBase>();
    if (!list || !list->staysAtEnd) Object().Get<ScrollView>()->SetVerticalPosition(1);
  }
  void OnReturn(const GuiPageParameters&) override {}
  void OnReset(const GuiPageParameters& parameters) override { OnShow(parameters); }
};
MEMBERS(OpensAtTop)

/// Another view shows the entry of the list on which its scroll view stands.
class ScrollRectPageChangeBinder : public Component {
 public:
  Handle<ScrollRectSnap> scrollRectSnap;
  Handle<DynamicListViewBase> listView;
  Handle<ItemViewBase> detail;

 protected:
  void OnEnable() override {
    Listen(scrollRectSnap->CurrentPage, &ScrollRectPageChangeBinder::Refresh);
    Listen(listView->RefreshHandlers, &ScrollRectPageChangeBinder::Refresh);
  }

 private:
  void Refresh() { listView->ShowItem(*detail, scrollRectSnap->CurrentPage); }
};
MEMBERS(ScrollRectPageChangeBinder, scrollRectSnap, listView, detail)

/// Shows a scroll bar's handle only while the content moves.
class ScrollBarAutoHideHandle : public Component {
 public:
  Handle<ScrollView> scrollRect;
  Handle<Graphic> handle;
  Curve fadeOut;            ///< opacity after it has slowed down, by seconds
  float slowEnough = 4.5f;  ///< units per second

 protected:
  void OnEnable() override { since_ = fadeOut.Duration(); }
  void OnLateUpdate() override {
    const bool moves = scrollRect->IsDragging() || scrollRect->velocity.Length() > slowEnough;
    since_ = moves ? 0 : since_ + Clock::RealDeltaTime();
    Colour colour = *handle->colour;
    colour.a = fadeOut.At(since_);
    handle->colour = colour;
  }

 private:
  float since_ = 0;
};
MEMBERS(ScrollBarAutoHideHandle, scrollRect, handle, fadeOut, slowEnough)

}  // namespace
