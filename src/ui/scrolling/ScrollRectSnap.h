#pragma once

#include "engine/input/PointerHandlers.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/SceneEvent.h"
#include "engine/objects/SceneObject.h"

class RectTransform;
class ScrollView;

/// Lets the scroll view beside it come to rest with one of its entries in place: for pickers, pages
/// side by side and long lists. The entries, here called pages, are what the layout of the content
/// places.
class ScrollRectSnap : public Component, public ScrollHandler {
 public:
  Bindable<int> CurrentPage;
  SceneEvent<int> OnPageChanged;  ///< the player or code has chosen another one

  int startingPage = 0;      ///< where it stands when it gets its pages
  bool EnableScroll = true;  ///< a push runs on over many pages; otherwise it leads to the next one
  bool OnEndDragLerpToPage = true;  ///< otherwise it stays where the player leaves it
  /// The page stands in the middle of the view, also the first and the last one.
  bool CentrePagesToLayout = false;
  float SnapSpeed = 7.5f;  ///< how fast it glides into place; 0: at once
  float threshold = 0.3f;  ///< what part of a page a short push has to go, its speed included

  /// A toggle for each page below it shows which one it is.
  Handle<SceneObject> Pagination;
  /// Shown while there is another page in that direction.
  Handle<SceneObject> PreviousPageButton, NextPageButton;

  int PageCount() const;
  /// Which page an entry of the content is. A hidden one is none.
  std::optional<int> PageOf(const Transform& entry) const;
  bool Dragging() const;
  /// Glides there. While the view is hidden, it will stand there when it shows.
  void SetPage(int page);
  void SetStartingPage(int page) { startingPage = page; }
  void NextPage() { SetPage(CurrentPage + 1); }
  void PreviousPage() { SetPage(CurrentPage - 1); }
  /// Back to the starting page at once.
  void ResetPages();

 protected:
  // Those who override these call them.
  void OnEnable() override;
  void OnLateUpdate() override;
  void OnDisable() override;

  /// Each notch of the mouse wheel leads a page on.
  void OnScroll(PointerEventData& data) override;

  /// It stands in its place.
  virtual void Arrived(int /*page*/) {}
  bool IsAtRest() const { return state_ == State::Rest; }
  void Jump(int page);

 private:
  enum class State { Rest, Dragged, RunsOn, Glides };

  bool IsVertical() const;
  const std::vector<Handle<RectTransform>>& Pages() const;
  /// Where the content stands for a page, along the view's direction.
  float PositionOf(int page) const;
  float Position() const;
  void SetPosition(float position);
  /// How far that is from where the content stands, in units.
  float DistanceTo(int page) const;
  int Nearest() const;
  int AfterPush() const;
  void LeaveRoomAtTheEnds();
  void BeginDrag() { state_ = State::Dragged; }
  void EndDrag();
  void Glide();
  void Choose(int page);

  Handle<ScrollView> scrollRect_;
  State state_ = State::Rest;
  int target_ = 0;
  int grabbedPage_ = 0;
  int count_ = 0;
  float seen_ = 0;        // the position in the frame before
  float unmovedFor_ = 0;  // seconds
};
