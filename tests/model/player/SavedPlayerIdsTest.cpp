/*
 * Checks that ids added to a named list outlast a restart: adding one a second time returns false,
 * in the same run as well as after loading again.
 */
#include "model/player/SavedPlayerIds.h"

#include "saving/PropertyStore.h"
#include "support/EngineTest.h"

namespace {

class SavedPlayerIdsTest : public EngineTest {};

TEST_F(SavedPlayerIdsTest, EachPlayerCountsOnceOnADevice) {
  PropertyStore::Load();
  {
    SavedPlayerIds greeted("GREETED");
    EXPECT_TRUE(greeted.Add("7"));
    EXPECT_TRUE(greeted.Add("8"));
    EXPECT_FALSE(greeted.Add("7"));
  }
  Restart();
  PropertyStore::Load();
  SavedPlayerIds greeted("GREETED");
  EXPECT_FALSE(greeted.Add("8"));
  EXPECT_TRUE(greeted.Add("9"));
}

}  // namespace
