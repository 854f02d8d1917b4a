/*
 * Checks how benefits turn into the rows of a list, and how an item that stands for an effect gets
 * its name. Benefits go in through SetItems or SetItem, and the tests read back the labels and
 * amounts that the views hold afterwards.
 */
#include "views/BenefitView.h"

#include <gmock/gmock.h>

#include "enums/LabelTypes.h"
#include "enums/ResourceClasses.h"
#include "enums/Resources.h"
#include "enums/Strings.h"
#include "protocol/Definitions.h"
#include "support/GameTest.h"

namespace {

using testing::ElementsAre;

class BenefitViewTest : public GameTest {
 protected:
  // A number is written only where IsResource is set, so a line without one also tells that the
  // view didn't take its benefit for a resource.
  static std::vector<std::string> Lines(const BenefitListView& list) {
    std::vector<std::string> lines;
    for (BenefitView& view : list.Views()) {
      const std::string amount = view.IsResource ? std::to_string(view.BenefitAmount) + " " : "";
      lines.push_back(amount + view.Labels[LabelTypes::Name].Value());
    }
    return lines;
  }
};

TEST_F(BenefitViewTest, ListsShowResourcesAndWhatIsNone) {
  SceneObject& row = SceneObject::New("row");
  SceneObject& object = SceneObject::New("list");
  auto& list = object.Add<BenefitListView>();
  list.ViewPrefab = &row.Add<BenefitView>();
  const std::vector all = {New<Benefit>(ResourceAmount(Resources::Iron, 20)),
                           New<Benefit>(1, Strings::MENU_CITY, Strings::NONE),
                           New<Benefit>(ResourceAmount(Resources(12345), 1))};
  list.SetItems(all);
  // Iron went in first and comes out last. Resources(12345) leaves an empty line, not "1 ".
  EXPECT_THAT(Lines(list), ElementsAre("City", "", "20 Iron"));
  list.IncludeResources = false;
  // Both resource benefits go now, the nameless one too.
  list.SetItems(all);
  EXPECT_THAT(Lines(list), ElementsAre("City"));
}

/// As every other list does.
TEST_F(BenefitViewTest, AnItemsNameTellsWhatItIsWorth) {
  constexpr auto kItem = Resources(4711);
  server.Push(Server::UpdateGameDefinitions{
      .resources = {{.type = kItem,
                     .behaviour = ResourceClasses::VipXp,
                     .label = {{.type = LabelTypes::Name, .id = Strings::REQUIREMENT_LEVEL}}}},
      .resourceEffects = {{.type = kItem, .resourceType = {Resources::Wood}, .amount = {70}}}});
  auto& view = SceneObject::New("benefit").Add<BenefitView>();
  // One item is held, but the label says 70, the amount of its effect.
  view.SetItem(New<Benefit>(ResourceAmount(kItem, 1)));
  EXPECT_EQ(*view.Labels[LabelTypes::Name], "Level 70");
}

}  // namespace
