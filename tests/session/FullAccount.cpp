/*
 * Builds a content folder in the temporary directory from a copy of the world, then parses,
 * changes and writes back each JSON file of the copy, so the source stays as it was. Change picks
 * the treatment by the path relative to the world: texts are lengthened, other files get larger
 * amounts, and gifts and bookmarks are also multiplied. The strings beside the world are linked,
 * not copied, and keep their texts.
 */
#include "FullAccount.h"

#include <gtest/gtest.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "support/ContentFolder.h"

namespace {

using Json = nlohmann::ordered_json;

constexpr const char* kKinds[] = {"Gold",   "Wood",         "Stone",       "Iron",
                                  "Silver", "#Hourglass60", "RareTickets", "#RiverChest"};

/// A cost, a reward or what is in something.
bool IsOfAmounts(const std::string& name, const Json& list) {
  // The first entry speaks for the whole list, and the test for emptiness has to come before it is
  // read.
  return (name == "cost" || name == "rewards" || name == "contents") && list.is_array() &&
         !list.empty() && list[0].contains("type") && list[0].contains("amount");
}

// An amount of 80 becomes 100,000, and kinds not yet there are added with 125,000. Amounts up to
// 1,717,986 keep the product within an int.
void FillUp(Json& amounts) {
  for (Json& line : amounts) line["amount"] = line["amount"].get<int>() * 1250;
  for (const char* kind : kKinds) {
    const auto isThere = [&](const Json& line) { return line["type"] == kind; };
    if (std::ranges::none_of(amounts, isThere)) {
      amounts.push_back({{"type", kind}, {"amount", 125'000}});
    }
  }
}

// Goes down through objects and arrays until it meets a list of amounts, which FillUp then handles
// as a whole.
void Fill(Json& value) {
  if (!value.is_structured()) return;
  for (auto& [name, part] : value.items()) {
    IsOfAmounts(name, part) ? FillUp(part) : Fill(part);
  }
}

/// Some of them again, under ids of their own.
void Repeat(Json& list, const char* id) {
  // The length is taken once, so copies are never copied again: with five entries, the eighth copy
  // is of the third and is called again7. The list needs at least one entry for the remainder to
  // exist.
  for (std::size_t i = 0, known = list.size(); i < 12; ++i) {
    Json again = list[i % known];
    again[id] = "again" + std::to_string(i);
    list.push_back(std::move(again));
  }
}

/// Names become long ones; what has values in it stays.
void Lengthen(Json& texts) {
  for (auto& [id, text] : texts.items()) {
    const std::string known = text.get<std::string>();
    // Twenty bytes or more count as a sentence, and a brace marks a place for a value.
    const bool isName = known.size() < 20 && known.find('{') == known.npos;
    if (isName && id.find("_ABOUT") == id.npos) text = known + " of the Northern Reach";
  }
}

void Change(const std::string& file, Json& content) {
  if (file.starts_with("strings/")) return Lengthen(content);
  Fill(content);
  if (file == "gifts.json") {
    // Cards and amounts are set before Repeat, so the copies carry them too.
    for (Json& gift : content["giftsAdded"]) gift["cards"] = {"#SettBadger", "#SettBadger"};
    Repeat(content["giftsAdded"], "id");
  }
  if (file == "bookmarks.json") Repeat(content["bookmarks"], "bookmarkId");
}

}  // namespace

std::filesystem::path FullAccount() {
  const std::filesystem::path made = testing::TempDir() + "full_account";
  const std::filesystem::path from = ContentFolder() / "world";
  // What an earlier run left must go, as copying onto existing files and making an existing link
  // both throw. The old link itself is removed, not the folder it points to.
  std::filesystem::remove_all(made);
  std::filesystem::create_directories(made);
  std::filesystem::copy(from, made / "world", std::filesystem::copy_options::recursive);
  std::filesystem::create_symlink(ContentFolder() / "strings", made / "strings");
  for (const auto& entry : std::filesystem::recursive_directory_iterator(made / "world")) {
    if (entry.path().extension() != ".json") continue;
    std::ifstream in(entry.path());
    Json content = Json::parse(in, nullptr, true, /*ignore_comments=*/true);
    Change(std::filesystem::relative(entry.path(), made / "world"), content);
    // Opening the file for writing empties it, which is why it has been parsed in full by then.
    // Its comments are lost here.
    std::ofstream(entry.path()) << content;
  }
  return made;
}
