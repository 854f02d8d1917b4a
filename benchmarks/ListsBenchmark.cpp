// What lists cost: making their rows, giving them other items, and scrolling through very many.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>
#include <optional>

#include "Allocations.h"
#include "NoDriver.h"
#include "engine/frame/FrameLoop.h"
#include "engine/objects/Scenes.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/HorizontalLayout.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Mask.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/VerticalLayout.h"
#include "engine/world/Screen.h"
#include "enums/FlagTypes.h"
#include "enums/LabelTypes.h"
#include "enums/Stats.h"
#include "ui/binding/SimpleBinder.h"
#include "ui/lists/DynamicListView.h"

namespace {

// Feeds made-up members to a list and times how its rows are made, refilled, pooled, scrolled and
// sorted. Each benchmark builds a Page, which sets up a scroll view with a template row, and hands
// its items to SetItems; MemberView then puts an item's values where the row's binders read them
// for the widgets. Several runs check the last row at their end and report an error if it is
// wrong, so that a fast but broken list does not pass. A Page resets the process and lends its
// painter to Screen, so only one may live at a time.
struct Member {
  // Puts the higher level first: 900 against 100 gives -800, which means before. Levels here are
  // small enough for the subtraction not to overflow.
  int CompareTo(const Member* other) const { return other->level - level; }

  std::string name;
  int level;
};

class MemberView : public ItemView<Ref<Member>> {
 public:
  void Refresh() override {
    ItemView::Refresh();
    if (!Item()) return;
    Labels[LabelTypes::Name] = Item()->name;
    // The leading colons reach the enum; inside the view, plain Stats is the member that is being
    // filled.
    Stats[::Stats::Level] = float(Item()->level);
    Flags[FlagTypes::Active] = Item()->level % 2 == 0;
  }
};
class MemberListView : public DynamicListView<MemberView> {};
MEMBERS(MemberView)
MEMBERS(MemberListView)

std::vector<Ref<Member>> Members(int count, int from = 0) {
  std::vector<Ref<Member>> all;
  for (int i = from; i < from + count; ++i) {
    // Names keep five digits and levels three, so texts are alike in length. Levels run from 100
    // to 999 and then repeat: items 0 and 900 both have 100.
    all.push_back(New<Member>("Member " + std::to_string(10000 + i), 100 + i % 900));
  }
  return all;
}

/// A list whose rows have a name, a level and a mark, with a binder for each.
struct Page {
  Page() {
    ResetProcess();
    Screen::SetPainter(&painter);
    SceneObject& canvas = SceneObject::NewRect("canvas");
    canvas.Add<Canvas>();
    SceneObject& view = SceneObject::NewRect("view", canvas.GetTransform());
    RectTransform::Of(view.Add<ScrollView>()).SetSize({400, 600});
    view.Add<Mask>();
    SceneObject& rows = SceneObject::NewRect("rows", view.GetTransform());
    rows.Add<VerticalLayout>().fitHeight = true;
    content = rows.Get<RectTransform>();
    // Fixed at the top middle, so the position's y is measured from the top edge however long the
    // content grows.
    content->pivot = content->anchorMin = content->anchorMax = Vector2{0.5f, 1};
    view.Get<ScrollView>()->content = content;
    SceneObject& templates = SceneObject::New("templates");
    // Switched off before the row is made below it, so the template is not active itself.
    templates.SetActive(false);
    list = &view.Add<MemberListView>();
    list->ViewPrefab = &MakeRow(templates);
  }
  // Runs before the members are destroyed, so Screen lets go of the painter while it still exists.
  ~Page() { Screen::SetPainter(nullptr); }

  static MemberView& MakeRow(SceneObject& parent) {
    SceneObject& row = SceneObject::NewRect("row", parent.GetTransform());
    MemberView& view = row.Add<MemberView>();
    const struct {
      const char *source, *name, *target;
    } binders[] = {{"Labels.Name", "name", "Text.text"},
                   {"Stats.Level", "level", "Text.text"},
                   {"Flags.Active", "mark", "active"}};
    // The first entry makes a widget "name" whose Text.text is bound to "MemberView.Labels.Name"
    // of the row. It has to stay first, as IsRight reads the first Text it finds below the row.
    for (const auto& [source, name, target] : binders) {
      SceneObject& widget = SceneObject::NewRect(name, row.GetTransform());
      widget.Add<Text>();
      auto& binder = row.Add<SimpleBinder>();
      binder.Source = {row, std::string("MemberView.") + source};
      binder.Target = {widget, target};
    }
    return view;
  }

  void ShowOnlyVisible() {
    // Set before the list is switched off and on, so that it is enabled with the flag in place;
    // the benchmarks call this before they give it items.
    list->onlyVisible = true;
    list->SetEnabled(false);
    list->SetEnabled(true);
  }
  /// Whether the last row says what its item does.
  bool IsRight() const {
    // Needs at least one view, since size() - 1 is no index into an empty list.
    const MemberView& last = list->Views()[list->Views().size() - 1];
    return *last.Object().GetInChildren<Text>()->text == last.Item()->name;
  }

  Painter painter{std::make_unique<NoDriver>()};
  MemberListView* list;
  Handle<RectTransform> content;
};

constexpr int kRows = 500;

/// The same objects without a list, items or values.
void CloneTheRowsAlone(benchmark::State& state) {
  Page page;
  for (auto _ : state) {
    SceneObject& holder = SceneObject::NewRect("holder");
    for (int i = 0; i < kRows; ++i) {
      SceneObject::Clone(page.list->ViewPrefab->Object(), holder.GetTransform());
    }
    // Clearing up is not timed, but must happen in each round, or the clones would pile up.
    state.PauseTiming();
    holder.Destroy();
    Scenes::RemoveDestroyed();
    state.ResumeTiming();
  }
}
BENCHMARK(CloneTheRowsAlone)->Unit(benchmark::kMillisecond);

void MakeTheRows(benchmark::State& state) {
  Page page;
  const auto members = Members(kRows);
  for (auto _ : state) {
    page.list->SetItems(members);
    state.PauseTiming();
    // Without this the next SetItems would find its rows there already, and the time would be that
    // of GiveThemOtherItems.
    page.list->ForceRemoveAllExistingViews();
    Scenes::RemoveDestroyed();
    state.ResumeTiming();
  }
}
BENCHMARK(MakeTheRows)->Unit(benchmark::kMillisecond);

void GiveThemOtherItems(benchmark::State& state) {
  Page page;
  // Names 10000 to 10499 and 10500 to 10999: as the two take turns, every row gets a new name each
  // time.
  const std::vector<Ref<Member>> members[] = {Members(kRows), Members(kRows, kRows)};
  int turn = 0;
  for (auto _ : state) page.list->SetItems(members[++turn % 2]);
  if (!page.IsRight()) state.SkipWithError("wrong texts");
}
BENCHMARK(GiveThemOtherItems)->Unit(benchmark::kMillisecond);

void TakeThemFromThePool(benchmark::State& state) {
  Page page;
  // Set before the first items. The first round still has to make its rows; later ones can use
  // those that were removed, which is why Scenes::RemoveDestroyed is not called here.
  page.list->shouldPoolObjects = true;
  const auto members = Members(kRows);
  for (auto _ : state) {
    page.list->SetItems(members);
    state.PauseTiming();
    page.list->ForceRemoveAllExistingViews();
    state.ResumeTiming();
  }
}
BENCHMARK(TakeThemFromThePool)->Unit(benchmark::kMillisecond);

/// Whole frames of a list of ten thousand, which goes by so many units in each. Where all rows are
/// alike, what is left is the list's own part.
void ScrollThroughTenThousand(benchmark::State& state) {
  Page page;
  page.ShowOnlyVisible();
  const bool areAlike = state.range(1);
  // The alike list holds ten thousand references to one and the same member.
  page.list->SetItems(areAlike ? std::vector(10'000, Members(1)[0]) : Members(10'000));
  const float step = float(state.range(0));
  float way = step;
  auto scroll = [&] {
    const float at = page.content->anchoredPosition->y;
    // Between the two limits the direction stays as it was. With a step of 500 the list goes from
    // 0 to 900,500, then turns back until it is below 1000; a step of 0 stands still but still
    // runs whole frames.
    if (at > 900'000 || at < 1000) way = at < 1000 ? step : -step;
    page.content->anchoredPosition = Vector2{0, at + way};
    FrameLoop::Step(0.03);
  };
  for (int i = 0; i < 1000; ++i) scroll();
  // Read after the thousand frames of warming up, so the counter tells the average of a steady
  // frame.
  const long before = allocations;
  for (auto _ : state) scroll();
  state.counters["allocations"] = double(allocations - before) / double(state.iterations());
  // More than 20 views would mean that rows out of sight are made as well.
  if (!page.IsRight() || page.list->Views().size() > 20) state.SkipWithError("wrong rows");
}
BENCHMARK(ScrollThroughTenThousand)
    ->ArgNames({"units", "alike"})
    ->ArgsProduct({{0, 10, 100, 500}, {0, 1}})
    ->Unit(benchmark::kMicrosecond);

/// Those of a chat room, the oldest first.
std::vector<Ref<Member>> Messages(int count) {
  std::vector<Ref<Member>> all = Members(count);
  // Falling levels keep this order when the list sorts by CompareTo: 0, -1, -2, with the newest at
  // the end.
  for (int i = 0; i < count; ++i) all[std::size_t(i)]->level = -i;
  return all;
}

/// It opens at the newest one, with the first frame.
void OpenTenThousandMessages(benchmark::State& state) {
  const auto messages = Messages(10'000);
  std::optional<Page> page;
  for (auto _ : state) {
    state.PauseTiming();
    // The old page has to go before the new one is built, or its destructor would take the new
    // painter away from Screen.
    page.reset();
    page.emplace();
    page->ShowOnlyVisible();
    page->list->staysAtEnd = true;
    state.ResumeTiming();
    page->list->SetItems(messages);
    FrameLoop::Step(0.03);
  }
  const auto views = page->list->Views();
  if (views[views.size() - 1].Item() != messages.back()) state.SkipWithError("not at its end");
}
BENCHMARK(OpenTenThousandMessages)->Unit(benchmark::kMillisecond);

/// Whole frames in which the player reads older ones; every third brings a new message.
void ReadWhileMessagesCome(benchmark::State& state) {
  Page page;
  page.ShowOnlyVisible();
  page.list->staysAtEnd = true;
  auto messages = Messages(10'000);
  page.list->SetItems(messages);
  // Half way, so that the reader is not at the end, where new messages appear.
  page.list->scrollRect->SetVerticalPosition(0.5f);
  int frame = 0;
  for (auto _ : state) {
    if (++frame % 3 == 0) {
      // The size is read before the push: after levels 0 to -9999 the first new one gets -10000
      // and sorts last.
      messages.push_back(New<Member>("New", -int(messages.size())));
      page.list->SetItems(messages);
    }
    page.list->scrollRect->Shift({0, frame / 1000 % 2 ? 10.0f : -10.0f});
    FrameLoop::Step(0.03);
  }
  if (!page.IsRight()) state.SkipWithError("wrong texts");
}
// A fixed count, as the list grows while it runs: 3000 frames bring 1000 messages, so each run
// ends with 11,000.
BENCHMARK(ReadWhileMessagesCome)->Unit(benchmark::kMicrosecond)->Iterations(3000);

void SortTenThousandAnew(benchmark::State& state) {
  Page page;
  page.ShowOnlyVisible();
  const auto members = Members(10'000);
  for (auto _ : state) page.list->SetItems(members);
}
BENCHMARK(SortTenThousandAnew)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
