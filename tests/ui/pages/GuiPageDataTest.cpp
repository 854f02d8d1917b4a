/*
 * Checks how page requests are compared, how a page gets its typed record out of one, and how
 * scene names, identifiers and page types lead to each other.
 */
#include "ui/pages/GuiPageData.h"

#include <gtest/gtest.h>

#include <string>

#include "enums/GuiPageIdentifier.h"
#include "ui/pages/GuiList.h"

namespace {

struct Tile {
  int x = 0;
  bool operator==(const Tile&) const = default;
};
struct Search {
  std::string name;
  int restored = 0;
  bool Restore() { return ++restored > 0; }
  // Leaves out restored, so a search that was restored still counts as the same wish.
  bool operator==(const Search& other) const { return name == other.name; }
};

TEST(GuiPageDataTest, IsTheSameWishForTheSamePageAndAnEqualRecord) {
  using enum GuiPageIdentifier;
  const GuiPageData tile{s_menu_main_map, Tile{3}};
  EXPECT_EQ(tile, (GuiPageData{s_menu_main_map, Tile{3}}));
  for (const GuiPageData& other :
       {GuiPageData{s_menu_city_map, Tile{3}}, GuiPageData{s_menu_main_map, Tile{4}},
        GuiPageData{s_menu_main_map, Search{"3"}}, GuiPageData{s_menu_main_map}}) {
    // The four others differ in page, in value, in type and in having no record; both directions
    // must agree.
    EXPECT_NE(tile, other);
    EXPECT_NE(other, tile);
  }
  EXPECT_EQ(GuiPageData{s_menu_city_map}, GuiPageData{s_menu_city_map});
}

TEST(GuiPageDataTest, GivesAPageItsOwnRecordAlone) {
  const GuiPageParameters parameters = Search{"drake"};
  EXPECT_EQ(parameters.As<Tile>(), nullptr);
  EXPECT_EQ(GuiPageParameters().As<Search>(), nullptr);
  EXPECT_TRUE(GuiPageParameters(parameters).Restore());
  // The copy was restored, yet the original shows it: copies share one record.
  EXPECT_EQ(parameters.As<Search>()->restored, 1);
  EXPECT_FALSE(GuiPageParameters(Tile()).Restore());
}

TEST(GuiListTest, LeadsFromNamesToPages) {
  // Upper and lower case lead to the same identifier.
  EXPECT_EQ(int(GuiList::SceneNameToIdentifier("S_DIALOG_GENERAL_INFO")), -293463870);
  EXPECT_EQ(GuiList::IdentifierToSceneName(GuiPageIdentifier::s_dialog_confirmation),
            "s_dialog_confirmation");
  EXPECT_EQ(GuiList::SceneNameToPageType("s_overlay_city"), PageType::Overlay);
  EXPECT_THROW(GuiList::SceneNameToPageType("services"), std::invalid_argument);
}

}  // namespace
