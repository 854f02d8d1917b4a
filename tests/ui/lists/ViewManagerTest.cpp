/*
 * Lets eight views named a to h wait in the queue of one manager and reads from a shared string
 * which were drawn, and in what order. Views ask for their turn by being refreshed or given an
 * item; the manager draws a limited number at a time, and FlushAll draws those of a group without
 * waiting.
 */
#include "ui/lists/ManagedItemView.h"

#include "support/EngineTest.h"

namespace {

struct SlowItem : NetworkItem {
  bool isBroken = false;
};

class SlowViewManager : public ViewManager<SlowViewManager, ViewQueue::Group::Cards> {};

class SlowView : public ManagedItemView<Ref<SlowItem>> {
 public:
  static inline std::string drawn;
  std::function<void()> whenDrawn;

  void RefreshImmediate() override {
    drawn += Name();
    if (whenDrawn) whenDrawn();
    if (Item() && Item()->isBroken) throw std::runtime_error("no picture");
  }

 protected:
  // The queue is looked up at each call, so views notice when the manager has gone and then draw
  // at once.
  ViewQueue* Manager() const override { return SlowViewManager::Instance.get(); }
};
MEMBERS(SlowViewManager)
MEMBERS(SlowView)

class ViewManagerTest : public EngineTest {
 protected:
  ViewManagerTest() {
    SceneObject::New("manager").Add<SlowViewManager>();
    for (char name : std::string("abcdefgh")) {
      views.push_back(&SceneObject::New(std::string(1, name)).Add<SlowView>());
    }
  }
  // Empties the record as it reads it, so each call tells what was drawn since the last one.
  std::string Drawn() { return std::exchange(SlowView::drawn, {}); }

  std::vector<Handle<SlowView>> views;
};

TEST(ManagedItemViewTest, BindersFindWhatEachOfItsBasesHas) {
  for (const char* name : {"ManagedItemRefreshed", "NetworkBusy", "ItemBinding", "Labels"}) {
    EXPECT_TRUE(ClassInfo::Find(typeid(SlowView), name)) << name;
  }
}

TEST_F(ViewManagerTest, LetsNobodyWaitWhileItRests) {
  Frames(2);
  Drawn();
  SlowViewManager::Instance->Object().SetActive(false);  // with its page; dialogs go on
  for (const Handle<SlowView>& view : views) view->Refresh();
  EXPECT_EQ(Drawn(), "abcdefgh");
}

TEST_F(ViewManagerTest, DrawsSoManyInAFrame) {
  EXPECT_EQ(Drawn(), "abcde");
  // Five were drawn before the first frame; this one draws none, and the next draws the remaining
  // three.
  Frames(1);
  EXPECT_EQ(Drawn(), "");
  views[6]->Refresh();  // it keeps its place
  Frames(1);
  EXPECT_EQ(Drawn(), "fgh");
  EXPECT_TRUE(views[7]->ManagedItemRefreshed);
  // The flag tells of a recent drawing only: a was drawn in the earlier batch and has lost it
  // again.
  EXPECT_FALSE(views[0]->ManagedItemRefreshed);
  views[7]->SetItem(New<SlowItem>());
  EXPECT_FALSE(views[7]->ManagedItemRefreshed);
  views[6]->SetItem(views[6]->Item());  // also for the same one
  EXPECT_FALSE(views[6]->ManagedItemRefreshed);
  Frames(1);
  views[5]->ItemBinding = New<SlowItem>();  // as binders do
  EXPECT_FALSE(views[5]->ManagedItemRefreshed);
}

TEST_F(ViewManagerTest, WhatHappensWhileItDrawsCostsNobodyHisTurn) {
  Drawn();
  // While they are drawn, f switches itself off and g throws. Still h gets its turn, and the error
  // is logged once.
  views[5]->whenDrawn = [&] { views[5]->Object().SetActive(false); };
  views[6]->Item();
  views[6]->SetItem({});
  auto broken = New<SlowItem>();
  broken->isBroken = true;
  // Given two items while it waits, g is nevertheless drawn once, with the later one.
  views[6]->SetItem(broken);
  ViewQueue::FlushAll(ViewQueue::Group::Buildings);
  EXPECT_EQ(Drawn(), "");
  ViewQueue::FlushAll(ViewQueue::Group::Cards);
  EXPECT_EQ(Drawn(), "fgh");
  EXPECT_EQ(logged.size(), 1);
}

TEST_F(ViewManagerTest, WithoutAManagerViewsDrawAtOnce) {
  SlowViewManager::Instance->Object().Destroy();
  Drawn();
  for (auto& view : views) view->Refresh();
  EXPECT_EQ(Drawn(), "abcdefgh");
}

}  // namespace
