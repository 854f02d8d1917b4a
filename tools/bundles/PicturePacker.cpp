#include "tools/bundles/PicturePacker.h"

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/drawing/PackedPicture.h"

namespace {

/// So often a sheet can be halved before its pictures run into each other: each has a margin of one
/// pixel then, and stands on whole pixels.
constexpr int kHalves = 4, kMargin = 1 << kHalves;
constexpr int kSheetSide = 1024, kSmall = 256;

struct Part {
  std::string path;  // without its extension
  Picture picture;
  int x = 0, top = 0;  // of its first pixel in the sheet
};

/// The pictures of a sheet and the rows that they take.
struct Sheet {
  std::vector<Part> parts;
  int height = 0;
};

int WithMargins(int length) { return (length + 3 * kMargin - 1) / kMargin * kMargin; }

/// Rows from the top, each as high as its first picture: the highest come first.
std::vector<Sheet> Arrange(std::vector<Part> parts) {
  std::stable_sort(parts.begin(), parts.end(), [](const Part& a, const Part& b) {
    return a.picture.Height() > b.picture.Height();
  });
  std::vector<Sheet> sheets;
  int x = kSheetSide, top = 0;
  for (Part& part : parts) {
    int width = WithMargins(part.picture.Width()), height = WithMargins(part.picture.Height());
    if (x + width > kSheetSide) {
      x = 0;
      if (sheets.empty() || sheets.back().height + height > kSheetSide) sheets.emplace_back();
      top = sheets.back().height;
      sheets.back().height += height;
    }
    part.x = x + kMargin;
    part.top = top + kMargin;
    x += width;
    sheets.back().parts.push_back(std::move(part));
  }
  return sheets;
}

/// Its edges go on into the margin, as they would if it were a texture of its own.
void Paint(Picture& sheet, const Part& part) {
  int width = part.picture.Width(), height = part.picture.Height();
  for (int row = -kMargin; row < height + kMargin; ++row) {
    const Colour8* from = part.picture.Row(std::clamp(row, 0, height - 1));
    Colour8* to = sheet.Edit({part.top + row, 1}) + part.x;
    for (int x = -kMargin; x < width + kMargin; ++x) to[x] = from[std::clamp(x, 0, width - 1)];
  }
}

/// As Sprite reads it.
std::string Settings(const std::string& sheetName, const Sheet& sheet, const Part& part) {
  const Picture& picture = part.picture;
  auto [left, bottom, right, top] = picture.border;
  float density = picture.density;
  int y = sheet.height - part.top - picture.Height();
  return nlohmann::json{
      {"picture", sheetName},
      {"area", {part.x, y, picture.Width(), picture.Height()}},
      {"border", {left * density, bottom * density, right * density, top * density}},
      {"density", density}}
      .dump();
}

}  // namespace

void PackPictures(std::map<std::string, std::string>& files, const std::string& sheets) {
  std::map<std::string, std::vector<Part>> small;  // by folder: what lies together shows together
  std::map<std::string, std::string> packed;
  for (const char* extension : {".svg", ".png"}) {
    for (const auto& [file, bytes] : files) {
      std::string path = std::filesystem::path(file).replace_extension();
      if (!file.starts_with("pictures/") || !file.ends_with(extension)) continue;
      if (extension == std::string_view(".png") && files.contains(path + ".svg")) continue;
      Picture picture = Picture::Decode(bytes, file);
      bool isSmall = std::max(picture.Width(), picture.Height()) <= kSmall;
      if (isSmall && !files.contains(path + ".json")) {
        small[std::filesystem::path(path).parent_path()].push_back({path, std::move(picture)});
      } else {
        packed[path + ".pixels"] = PackedPicture::Pack(picture, kHalves);
      }
    }
  }
  for (const auto& [path, _] : packed) {
    for (const char* extension : {".svg", ".png"}) {
      files.erase(std::filesystem::path(path).replace_extension(extension));
    }
  }
  int number = 0;
  for (auto& [folder, parts] : small) {
    for (const Sheet& sheet : Arrange(std::move(parts))) {
      Picture picture(kSheetSide, sheet.height);
      std::string name = "sheets/" + sheets + std::to_string(++number);
      for (const Part& part : sheet.parts) {
        Paint(picture, part);
        files[part.path + ".json"] = Settings(name, sheet, part);
      }
      files["pictures/" + name + ".pixels"] = PackedPicture::Pack(picture, kHalves);
    }
  }
  files.merge(packed);
}
