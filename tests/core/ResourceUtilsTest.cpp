/*
 * Checks that a path is split at its last slash, except that a slash at the very start, as in
 * "/a", stays in the name.
 */
#include "core/ResourceUtils.h"

#include <gtest/gtest.h>

namespace {

TEST(ResourceUtils, SplitsPathsAtTheLastSlash) {
  struct Case {
    std::string_view full, path, name;
  };
  for (const Case& c :
       {Case{"a/b/c", "a/b", "c"}, {"/a", "", "/a"}, {"a", "", "a"}, {"", "", ""}}) {
    auto [path, name] = ResourceUtils::SplitPathAndName(c.full);
    EXPECT_EQ(path, c.path);
    EXPECT_EQ(name, c.name);
  }
  EXPECT_EQ(ResourceUtils::GetPlatformIdentifier(), "android");
}

}  // namespace
