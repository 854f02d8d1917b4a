/*
 * Tests when a bindable cell tells its listeners and what it reads at that moment. Short stories
 * of sets, marks and bindings count the calls for each step; the other tests cover how values are
 * compared, listeners that set, drop or fail the cell they hear of, and cells that only their
 * owner may change.
 */
#include "engine/objects/Bindable.h"

#include <gtest/gtest.h>

#include <functional>
#include <limits>

#include "engine/values/Ref.h"

namespace {

constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();

struct Cells {
  Bindable<int> cell{5}, other{7}, third{9};
  int told = 0;
};

struct Step {
  const char* what;
  std::function<void(Cells&)> act;
  int told;   // how often the cell's listener hears of it
  int value;  // what it reads then
};

TEST(Bindable, TellsOfEveryChangeOnce) {
  // Each story begins with new cells, as the first set counts even if the value is the same.
  // Marking a cell does not use up that first set. A bound cell reads through to the other one,
  // along a chain too, and what was stored beneath the binding shows again once it is unbound.
  const std::vector<std::vector<Step>> stories{
      {
          {"the first set, of the same value", [](Cells& c) { c.cell = 5; }, 1, 5},
          {"the same again", [](Cells& c) { c.cell = 5; }, 0, 5},
          {"another", [](Cells& c) { c.cell = 6; }, 1, 6},
          {"changed in place", [](Cells& c) { c.cell.MarkChanged(); }, 1, 6},
          {"taken from another cell", [](Cells& c) { c.cell = c.other; }, 1, 7},
      },
      {
          {"marked before the first set", [](Cells& c) { c.cell.MarkChanged(); }, 1, 5},
          {"the first set", [](Cells& c) { c.cell = 5; }, 1, 5},
      },
      {
          {"bound", [](Cells& c) { c.cell.BindTo(&c.other); }, 1, 7},
          {"bound again", [](Cells& c) { c.cell.BindTo(&c.other); }, 0, 7},
          {"set while bound", [](Cells& c) { c.cell = 1; }, 0, 7},
          {"the other changes", [](Cells& c) { c.other = 8; }, 1, 8},
          {"the other is marked", [](Cells& c) { c.other.MarkChanged(); }, 1, 8},
          {"the other shows a third", [](Cells& c) { c.other.BindTo(&c.third); }, 1, 9},
          {"the third changes", [](Cells& c) { c.third = 10; }, 1, 10},
          {"bound elsewhere", [](Cells& c) { c.cell.BindTo(&c.third); }, 1, 10},
          {"the other is left", [](Cells& c) { c.other.Unbind(); }, 0, 10},
          {"stored under the binding", [](Cells& c) { c.cell.SetValue(3); }, 1, 10},
          {"unbound", [](Cells& c) { c.cell.Unbind(); }, 1, 3},
          {"unbound again", [](Cells& c) { c.cell.Unbind(); }, 0, 3},
      },
  };
  for (const std::vector<Step>& story : stories) {
    Cells cells;
    // Listens to the one cell alone, so changes of the others are counted only when they reach it
    // through a binding.
    cells.cell.Changed += {kNoOwner, [&] { ++cells.told; }};
    for (const Step& step : story) {
      cells.told = 0;
      step.act(cells);
      EXPECT_EQ(cells.told, step.told) << step.what;
      EXPECT_EQ(*cells.cell, step.value) << step.what;
    }
  }
}

/// How often a cell tells when it is set to one value and then to the next.
template <class T>
int Told(T first, T next, typename Bindable<T>::Comparer same = nullptr) {
  Bindable<T> cell({}, same);
  int told = 0;
  cell.Changed += {kNoOwner, [&] { ++told; }};
  cell = std::move(first);
  cell = std::move(next);
  return told;
}

TEST(Bindable, ComparesValuesByTheirKind) {
  // NaN counts as equal to itself here, unlike with ==, so setting it again and again stays
  // silent.
  EXPECT_EQ(Told(kNaN, kNaN), 1);
  EXPECT_EQ(Told(0.0f, -0.0f), 1);
  EXPECT_EQ(Told(Vector3{1, 2, kNaN}, Vector3{1, 2, kNaN}), 1);
  // Vectors are compared exactly: the smallest possible step in one part is a change.
  EXPECT_EQ(Told(Vector3{1, 2, 3}, Vector3{1, 2, std::nextafter(3.0f, 4.0f)}), 2);
  EXPECT_EQ(Told<std::string>("a", "a"), 1);
  Ref<int> one = New<int>(1);
  EXPECT_EQ(Told(one, one), 1);
  // References are the same if they lead to the same object; two objects that both hold 1 differ.
  EXPECT_EQ(Told(one, New<int>(1)), 2);
  // Plain assignment doesn't compare lists, so an equal one is told again. SetListValue is the way
  // to avoid that.
  EXPECT_EQ(Told<std::vector<int>>({1}, {1}), 2);
  EXPECT_EQ(Told(1, 2, [](const int&, const int&) { return true; }), 1);
}

TEST(Bindable, ListsCanBeSetOnlyWhereTheyDiffer) {
  Bindable<std::vector<int>> cell;
  int told = 0;
  cell.Changed += {kNoOwner, [&] { ++told; }};
  cell.SetListValue({});
  // The first set is told although the list was empty before; the second empty one is not.
  EXPECT_EQ(told, 1);
  cell.SetListValue({});
  cell.SetListValue({1, 2});
  cell.SetListValue({1, 2});
  EXPECT_EQ(told, 2);
  cell.SetListValue({1, 3});
  EXPECT_EQ(told, 3);
}

TEST(Bindable, ListenersReadTheNewValueAndMaySetItAgain) {
  Bindable<int> cell;
  std::vector<int> heard;
  cell.Changed += {kNoOwner, [&] {
                     heard.push_back(cell);
                     // Sets the cell from inside its own notice. The condition ends this: 1 leads
                     // to 2, and 2 leads to nothing more.
                     if (cell == 1) cell = 2;
                   }};
  cell = 1;
  EXPECT_EQ(heard, (std::vector<int>{1, 2}));
}

TEST(Bindable, AListenerMaySetTheListThatItHeardOf) {
  Bindable<std::vector<int>> cell;
  std::vector<std::vector<int>> heard;
  cell.Changed += {kNoOwner, [&] {
                     heard.push_back(cell);
                     // On the second notice the list already has three numbers and is set to an
                     // equal one. That must not be told again, or the listener would call itself
                     // without end.
                     cell = cell->size() < 3 ? std::vector{1, 2, 3} : *cell;
                   }};
  cell = {1};
  EXPECT_EQ(heard, (std::vector<std::vector<int>>{{1}, {1, 2, 3}}));
}

TEST(Bindable, AListenerMayDropTheObjectThatHoldsTheCell) {
  struct Squad {
    Bindable<int> health{0};
  };
  // Covers both ways to a notice: a first set of the same 0, and a real change from 5 to 0.
  for (bool first : {true, false}) {
    Ref<Squad> squad = New<Squad>();
    if (!first) squad->health = 5;
    // Drops the last reference, so the cell is destroyed while it is still telling its listeners.
    squad->health.Changed += {kNoOwner, [&] { squad = nullptr; }};
    squad->health = 0;
    EXPECT_FALSE(squad);
  }
}

template <class Cell>
concept ListCanBeSet = requires(Cell& cell) {
  cell.SetListValue({});
};

class Castle {
 public:
  Owned<Castle, int> level{1};
  Owned<Castle, std::vector<int>> towers;
  void Upgrade() { level = level + 1; }
};

TEST(Bindable, OneThatIsOwnedIsChangedByItsOwnerAlone) {
  // Checked while compiling: neither a number nor another cell can be assigned from outside.
  static_assert(!std::is_assignable_v<decltype(Castle::level)&, int>);
  static_assert(!std::is_assignable_v<decltype(Castle::level)&, const Bindable<int>&>);
  static_assert(!ListCanBeSet<decltype(Castle::towers)>);
  // Shows that the concept does hold for an ordinary cell, so the check above doesn't pass for
  // want of a match.
  static_assert(ListCanBeSet<Bindable<std::vector<int>>>);
  Castle castle;
  int heard = 0;
  // Reading and listening stay open to everyone; only setting is kept for the owner.
  castle.level.Changed += {kNoOwner, [&] { heard = castle.level; }};
  castle.Upgrade();
  EXPECT_EQ(heard, 2);
}

TEST(Bindable, AFailedFirstSetIsToldAgain) {
  Bindable<int> cell;
  bool fails = true;
  int told = 0;
  cell.Changed += {kNoOwner, [&] {
                     ++told;
                     if (fails) throw std::runtime_error("no");
                   }};
  EXPECT_THROW(cell = 1, std::runtime_error);
  // The value was stored before the listener threw. The first set still isn't done, so setting the
  // same 1 again tells the listener a second time.
  EXPECT_EQ(cell, 1);
  fails = false;
  cell = 1;
  EXPECT_EQ(told, 2);
}

}  // namespace
