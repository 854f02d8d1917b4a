#pragma once

#include "engine/objects/BaseHook.h"
#include "engine/objects/DerivedTemplateMembers.h"
#include "engine/values/Ref.h"
#include "net/NetworkItem.h"

/// An item view whose item is a NetworkItem: it also refreshes whenever a request about the item
/// leaves or its answer is applied, and shows which of the two was last.
///
/// `View` is the plain item view. It has `Item()`, a Ref to what it shows, and calls `Refresh` when
/// it is enabled and whenever its item changes after that.
template <class View>
class NetworkItemView : public View {
  DERIVED_TEMPLATE_MEMBERS(View, NetworkItemView, NetworkBusy)

 public:
  Bindable<bool> NetworkBusy;

  void Refresh() override {
    View::Refresh();
    if (isEnabled_) Follow(this->Item());
    NetworkBusy = followed_ && followed_->NetworkBusy;
  }
  /// Draws all that the view shows, for views that wait for their turn to do so.
  virtual void RefreshImmediate() {}

 protected:
  /// Both must be called by those who override them.
  void OnEnable() override {
    BaseHookRuns<NetworkItemView, "OnEnable">();
    isEnabled_ = true;
    View::OnEnable();
  }
  void OnDisable() override {
    BaseHookRuns<NetworkItemView, "OnDisable">();
    isEnabled_ = false;
    Follow({});
    View::OnDisable();
  }

 private:
  void Follow(Ref<NetworkItem> item) {
    if (item == followed_) return;
    Callback<void()> refresh{this, &NetworkItemView::Refresh};
    if (followed_) followed_->NetworkBusy.Changed -= refresh;
    followed_ = std::move(item);
    if (followed_) followed_->NetworkBusy.Changed += refresh;
  }

  Ref<NetworkItem> followed_;
  bool isEnabled_ = false;
};
