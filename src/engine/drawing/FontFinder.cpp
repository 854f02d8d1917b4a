#include "engine/drawing/FontFinder.h"

#include <fontconfig/fontconfig.h>

#include <map>
#include <memory>

#include "engine/language/UncheckedMemory.h"

using std::filesystem::path;

namespace {

template <auto Free>
struct Release {
  void operator()(auto* object) const { Free(object); }
};
using Pattern = std::unique_ptr<FcPattern, Release<&FcPatternDestroy>>;
using Fonts = std::unique_ptr<FcFontSet, Release<&FcFontSetDestroy>>;

/// Reads the machine's settings.
void Prepare() {
  const UncheckedMemory unchecked;
  FcInit();
}

/// Empty for what has no outlines to draw, as coloured emojis, and for the further fonts of a
/// collection.
path FileOf(const FcPattern* font) {
  FcChar8* file = nullptr;
  FcBool hasOutlines = FcFalse;
  int index = 0;
  FcPatternGetBool(font, FC_OUTLINE, 0, &hasOutlines);
  FcPatternGetInteger(font, FC_INDEX, 0, &index);
  if (!hasOutlines || index != 0) return {};
  if (FcPatternGetString(font, FC_FILE, 0, &file) != FcResultMatch) return {};
  return reinterpret_cast<const char*>(file);
}

/// Only letters and digits, in lower case: scripts and files write the same names differently.
std::string Plain(const std::string& name) {
  std::string plain;
  for (char c : name) {
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    if ((c >= 'a' && c <= 'z') || (c >= '0' && c <= '9')) plain += c;
  }
  return plain;
}

std::map<std::string, path> ByName() {
  Prepare();
  std::map<std::string, path> found;
  const FcFontSet* all = FcConfigGetFonts(nullptr, FcSetSystem);
  for (int i = 0; all && i < all->nfont; ++i) {
    path file = FileOf(all->fonts[i]);
    if (!file.empty()) found.emplace(Plain(file.stem()), file);
  }
  return found;
}

/// All of them, those that the machine prefers first.
Fonts Sorted() {
  Prepare();
  Pattern pattern(FcPatternCreate());
  FcPatternAddString(pattern.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>("sans-serif"));
  FcConfigSubstitute(nullptr, pattern.get(), FcMatchPattern);
  FcDefaultSubstitute(pattern.get());
  FcResult result{};
  return Fonts(FcFontSort(nullptr, pattern.get(), FcFalse, nullptr, &result));
}

}  // namespace

path FontFinder::Named(const std::string& name) {
  static const std::map<std::string, path> files = ByName();
  auto file = files.find(Plain(name));
  return file == files.end() ? path() : file->second;
}

path FontFinder::With(char32_t character) {
  static const Fonts fonts = Sorted();  // which takes milliseconds
  for (int i = 0; fonts && i < fonts->nfont; ++i) {
    FcCharSet* has = nullptr;
    FcPatternGetCharSet(fonts->fonts[i], FC_CHARSET, 0, &has);
    if (!has || !FcCharSetHasChar(has, character)) continue;
    path file = FileOf(fonts->fonts[i]);
    if (!file.empty()) return file;
  }
  return {};
}
