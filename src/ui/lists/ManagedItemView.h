#pragma once

#include "net/NetworkItemView.h"
#include "ui/lists/ItemView.h"
#include "ui/lists/ViewManager.h"

/// An item view that is costly to draw. It does so in RefreshImmediate, when its manager lets it.
///
///   class CardView : public ManagedItemView<Ref<Card>> {
///    public:
///     void RefreshImmediate() override;
///
///    protected:
///     ViewQueue* Manager() const override { return CardViewManager::Instance.get(); }
///   };
template <class T>
class ManagedItemView : public NetworkItemView<ItemView<T>>, public ManagedView {
  using Base = NetworkItemView<ItemView<T>>;
  DERIVED_TEMPLATE_MEMBERS(Base, ManagedItemView, ManagedItemRefreshed)

 public:
  /// The view counts as not refreshed also where it gets the same item again.
  void SetItem(T item) override {
    Base::SetItem(std::move(item));
    ManagedItemRefreshed = false;
  }
  void Refresh() override {
    Base::Refresh();
    if (ViewQueue* manager = Manager()) {
      manager->AddToQueue(*this);
    } else {
      RefreshImmediate();
    }
  }
  void RefreshImmediate() override {}
  Component& Self() override { return *this; }

 protected:
  void OnItemChanged() override { ManagedItemRefreshed = false; }
  /// Null where there is none: the view is drawn at once.
  virtual ViewQueue* Manager() const { return nullptr; }

  void OnDisable() override {
    BaseHookRuns<ManagedItemView, "OnDisable">();
    if (ViewQueue* manager = Manager()) manager->RemoveFromQueue(*this);
    ManagedItemRefreshed = false;
    Base::OnDisable();
  }
};
