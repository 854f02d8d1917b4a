/*
 * Checks that an item tells of its busy state and that a view passes this on for the item it
 * shows, and only while it is enabled. The view is built on PlainView, which merely counts its
 * refreshes.
 */
#include "net/NetworkItem.h"

#include "net/NetworkItemView.h"
#include "support/EngineTest.h"

namespace {

TEST(NetworkItem, TellsOfEveryRequestAndAnswerOnce) {
  NetworkItem item;
  std::string told;
  item.NetworkBusy.Changed += {kNoOwner, [&] { told += *item.NetworkBusy ? "busy " : "idle "; }};
  item.NetworkUpdateReceived();
  item.NetworkUpdateRequested();
  item.NetworkUpdateRequested();
  item.NetworkUpdateReceived();
  // Four calls give four notices, even where the value stays the same: the first "idle" comes from
  // an item that was not busy, the second "busy" from one that already was.
  EXPECT_EQ(told, "idle busy busy idle ");
}

/// As much of an item view as there is to it.
class PlainView : public Component {
 public:
  Ref<NetworkItem> Item() const { return item_; }
  void SetItem(Ref<NetworkItem> item) {
    item_ = std::move(item);
    Refresh();
  }
  virtual void Refresh() { ++refreshed; }

  int refreshed = 0;

 protected:
  void OnEnable() override { Refresh(); }

 private:
  Ref<NetworkItem> item_;
};

class NetworkItemViewTest : public EngineTest {};

TEST_F(NetworkItemViewTest, RefreshesWithTheItemThatItShows) {
  Ref<NetworkItem> first = New<NetworkItem>(), second = New<NetworkItem>();
  first->NetworkUpdateRequested();
  auto& view = SceneObject::New("view").Add<NetworkItemView<PlainView>>();
  /// How often it refreshes because of that.
  auto refreshes = [&](const std::function<void()>& act) {
    // Counting starts anew for each act, so refreshes between the measured acts, such as the one
    // from OnEnable, do not show.
    view.refreshed = 0;
    act();
    return view.refreshed;
  };
  EXPECT_EQ(refreshes([&] { view.SetItem(first); }), 1);
  EXPECT_TRUE(*view.NetworkBusy);
  EXPECT_EQ(refreshes([&] { first->NetworkUpdateReceived(); }), 1);
  EXPECT_FALSE(*view.NetworkBusy);

  view.SetItem(second);
  // The view has let go of the first item, whose news must no longer reach it.
  EXPECT_EQ(refreshes([&] { first->NetworkUpdateRequested(); }), 0);
  EXPECT_EQ(refreshes([&] { second->NetworkUpdateRequested(); }), 1);
  view.SetItem({});
  EXPECT_FALSE(*view.NetworkBusy);

  view.SetItem(second);
  view.SetEnabled(false);
  EXPECT_EQ(refreshes([&] { second->NetworkUpdateReceived(); }), 0);
  view.SetEnabled(true);
  // The item is idle already, yet the view refreshes: it follows each notice, not just a change of
  // value.
  EXPECT_EQ(refreshes([&] { second->NetworkUpdateReceived(); }), 1);
}

}  // namespace
