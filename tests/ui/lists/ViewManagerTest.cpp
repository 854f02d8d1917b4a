#include "ui/lists/ManagedItemView.h"

#include "support/EngineTest.h"

namespace {

struct Card : NetworkItem {
  bool isBroken = false;
};

class CardViewManager : public ViewManager<CardViewManager, ViewQueue::Group::Cards> {};

class CardView : public ManagedItemView<Ref<Card>> {
 public:
  static inline std::string drawn;
  std::function<void()> whenDrawn;

  void RefreshImmediate() override {
    drawn += Name();
    if (whenDrawn) whenDrawn();
    if (Item() && Item()->isBroken) throw std::runtime_error("no picture");
  }

 protected:
  ViewQueue* Manager() const override { return CardViewManager::Instance.get(); }
};
MEMBERS(CardViewManager)
MEMBERS(CardView)

class ViewManagerTest : public EngineTest {
 protected:
  ViewManagerTest() {
    SceneObject::New("manager").Add<CardViewManager>();
    for (char name : std::string("abcdefgh")) {
      views.push_back(&SceneObject::New(std::string(1, name)).Add<CardView>());
    }
  }
  std::string Drawn() { return std::exchange(CardView::drawn, {}); }

  std::vector<Handle<CardView>> views;
};

TEST_F(ViewManagerTest, DrawsSoManyInAFrame) {
  EXPECT_EQ(Drawn(), "abcde");
  Frames(1);
  EXPECT_EQ(Drawn(), "");
  views[6]->Refresh();  // it keeps its place
  Frames(1);
  EXPECT_EQ(Drawn(), "fgh");
  EXPECT_TRUE(views[7]->ManagedItemRefreshed);
  EXPECT_FALSE(views[0]->ManagedItemRefreshed);
  views[7]->SetItem(New<Card>());
  EXPECT_FALSE(views[7]->ManagedItemRefreshed);
}

TEST_F(ViewManagerTest, WhatHappensWhileItDrawsCostsNobodyHisTurn) {
  Drawn();
  views[5]->whenDrawn = [&] { views[5]->Object().SetActive(false); };
  views[6]->Item();
  views[6]->SetItem({});
  auto broken = New<Card>();
  broken->isBroken = true;
  views[6]->SetItem(broken);
  ViewQueue::FlushAll(ViewQueue::Group::Buildings);
  EXPECT_EQ(Drawn(), "");
  ViewQueue::FlushAll(ViewQueue::Group::Cards);
  EXPECT_EQ(Drawn(), "fgh");
  EXPECT_EQ(logged.size(), 1);
}

TEST_F(ViewManagerTest, WithoutAManagerViewsDrawAtOnce) {
  CardViewManager::Instance->Object().Destroy();
  Drawn();
  for (auto& view : views) view->Refresh();
  EXPECT_EQ(Drawn(), "abcdefgh");
}

}  // namespace
