/*
 * Queues the resources of a reward and follows the icons that fly to their counters.
 * QueueEmittableResources releases what its children hold over several frames; each release raises
 * onResourceEmission and, where an attractor can take the resource, an icon sets off. The test
 * watches both sides, the event through heard and the icons through Flying.
 */
#include "core/CoroutineUtils.h"
#include "engine/widgets/Button.h"
#include "enums/Resources.h"
#include "support/WidgetTest.h"
#include "ui/flights/ResourceAttractionManager.h"
#include "ui/flights/ResourceAttractor.h"

namespace {

class ResourceFlightTest : public WidgetTest {
 protected:
  void SetUp() override {
    Show(R"(
      {"name": "flights", "rect": {"fill": 0}, "components": {"ResourceAttractionManager":
         {"resourceEmitterPrefab": {"template": "flying_icon"}, "emitterPoolParent": "idle"}},
       "children": [{"name": "idle", "active": false, "rect": {}}]},
      {"name": "other wood", "rect": {"right": 0, "top": 0, "width": 20, "height": 20},
       "components": {"ResourceAttractor": {"resourceToAttract": "Wood", "attractorPriority": -1}}},
      {"name": "wood", "rect": {"left": 0, "top": 0, "width": 20, "height": 20},
       "components": {"ResourceAttractor": {"resourceToAttract": "Wood"}}},
      {"name": "bag", "rect": {"right": 0, "top": 0, "width": 20, "height": 20},
       "components": {"ResourceAttractor": {"attractorType": "Misc"}}},
      {"name": "reward", "rect": {"bottom": 0, "width": 40, "height": 40},
       "components": {"QueueEmittableResources": {}},
       "children": [
         {"name": "a", "rect": {}, "components": {"SpecificEmittableResource": {}}},
         {"name": "b", "rect": {}, "components": {"SpecificEmittableResource": {}}},
         {"name": "c", "rect": {}, "components": {"SpecificEmittableResource":
           {"resourceType": "Stone"}}},
         {"name": "d", "rect": {}, "components": {"EmittableResource": {}}}]})");
    ResourceEmitter::onResourceEmission +=
        {kNoOwner, [this](Resources type) { heard += EnumName(type) + " "; }};
  }
  std::vector<Vector2> Flying() {
    std::vector<Vector2> places;
    // The pool's parent is inactive, so icons that rest there are skipped and only those on their
    // way are counted.
    for (const auto& one :
         Named("flights").GetAllInChildren<ResourceEmitter>(SceneObject::Inactive::Skipped)) {
      places.push_back(one->GetTransform().Position().XY());
    }
    return places;
  }
};

TEST_F(ResourceFlightTest, OneIconOfEachResourceFliesToItsCounter) {
  The<QueueEmittableResources>("reward").Queue();
  EXPECT_EQ(heard, "");
  // Both a and b stand for Wood, yet it is heard once; c adds Stone, and d, which names no
  // resource, adds nothing.
  Frames(5, 0.1);
  EXPECT_EQ(heard, "Wood ");
  Frames(3, 0.1);
  EXPECT_EQ(heard, "Wood Stone ");
  ASSERT_EQ(Flying().size(), 2u);
  // Two counters take Wood; the one on the right has a priority of -1, so the icon goes to the
  // other.
  EXPECT_LT(Flying()[0].x, 500) << "wood to the left";
  Frames(4, 0.1);
  ASSERT_EQ(Flying().size(), 1u);
  EXPECT_GT(Flying()[0].x, 500) << "what has no counter to the bag";
  Frames(10, 0.1);
  EXPECT_EQ(Flying().size(), 0u);

  heard.clear();
  // With the bag off as well, nothing is left that attracts Wood or Stone.
  Named("wood").SetActive(false);
  Named("other wood").SetActive(false);
  Named("bag").SetActive(false);
  The<QueueEmittableResources>("reward").Queue();
  Frames(10, 0.1);
  EXPECT_EQ(heard, "Wood Stone ") << "the counters count even where nothing can fly";
  EXPECT_EQ(Flying().size(), 0u);
}

}  // namespace
