#include "engine/drawing/Font.h"

#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include <filesystem>

#include "engine/drawing/FontFile.h"
#include "engine/drawing/FontFinder.h"

namespace {

using std::filesystem::path;

/// Null where there is no such file.
using Open = std::function<const FontFile*(const std::string& file)>;

const FontFile* OpenOfMachine(const std::string& file) { return FontFile::Open(file); }

/// The cut of a typeface that looks most like what is asked for, going by the files beside its
/// regular one. Throws when that can't be opened.
Font::Cut FindCut(const path& regular, bool bold, bool italic, const Open& open = &OpenOfMachine) {
  auto beside = [&](const char* cut) -> const FontFile* {
    std::string file = regular;
    // The last match is taken, since a folder in the path may have the word in its name too.
    // Without any, the regular file is used and the styles are imitated.
    size_t at = file.rfind("Regular");
    if (at == std::string::npos) return nullptr;
    file.replace(at, 7, cut);
    return open(file);
  };
  // From the best match to the worst: with both styles asked for and only NotoSans-Bold beside the
  // regular file, the result is the bold file, slanted.
  if (bold && italic) {
    if (auto* file = beside("BoldItalic")) return {file};
  }
  if (bold) {
    if (auto* file = beside("Bold")) return {file, false, italic};
  }
  if (italic) {
    if (auto* file = beside("Italic")) return {file, bold, false};
  }
  const FontFile* file = open(regular);
  if (!file) throw std::runtime_error(regular.string() + ": cannot be opened");
  return {file, bold, italic};
}

/// The scripts that use a character; punctuation may belong to several.
std::vector<std::string> ScriptsOf(char32_t character) {
  UScriptCode codes[32];
  UErrorCode error = U_ZERO_ERROR;
  int count = uscript_getScriptExtensions(static_cast<UChar32>(character), codes, 32, &error);
  std::vector<std::string> names;
  // More than 32 scripts set an error, which ends the loop at once and leaves the list empty.
  for (int i = 0; i < count && U_SUCCESS(error); ++i) names.push_back(uscript_getName(codes[i]));
  return names;
}

/// None when no font of the machine has the character.
Font::Cut StandIn(char32_t character, bool bold, bool italic) {
  std::vector<std::string> names;
  // For an Arabic letter this adds NotoSansArabic-Regular and then NotoSerifArabic-Regular, which
  // are tried before the general fonts below.
  for (const std::string& script : ScriptsOf(character)) {
    names.insert(names.end(),
                 {"NotoSans" + script + "-Regular", "NotoSerif" + script + "-Regular"});
  }
  names.insert(names.end(), {"DroidSansFallbackFull", "wqy-microhei", "NotoSansSymbols-Regular",
                             "NotoSansSymbols2-Regular", "NotoSansMath-Regular"});
  // Gives an empty cut for a file that is missing or lacks the character, which sends the search
  // on to the next name.
  auto cutOf = [&](const path& file) {
    const FontFile* font = file.empty() ? nullptr : FontFile::Open(file);
    return font && font->Has(character) ? FindCut(file, bold, italic) : Font::Cut();
  };
  for (const std::string& name : names) {
    if (Font::Cut cut = cutOf(FontFinder::Named(name)); cut.file) return cut;
  }
  return cutOf(FontFinder::With(character));
}

path AnyFont() {
  path file = FontFinder::With(U'a');
  if (!file.empty()) return file;
  throw std::runtime_error(
      "There is no font on this machine, so no text can be shown. The package fonts-noto-core "
      "brings one.");
}

/// Blanks and control characters show nothing and need no other font for it.
bool Shows(char32_t character) {
  auto code = static_cast<UChar32>(character);
  // The second test is for marks such as U+FE0F, which count as graphic but are not drawn.
  return u_isgraph(code) && !u_hasBinaryProperty(code, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

}  // namespace

Font::Font(const std::string& file) {
  path regular = FontFinder::Named(file);
  // What has a folder in it is taken as a path, and FindCut throws if it can't be opened. A bare
  // name falls back to a font that has an "a".
  if (regular.empty()) regular = path(file).has_parent_path() ? path(file) : AnyFont();
  name = regular.stem();
  // Bit 0 stands for bold and bit 1 for italic, as in CutFor. Cut 0 needs the regular file itself,
  // so once this is done no cut is without a file.
  for (int i = 0; i < 4; ++i) cuts_[i] = FindCut(regular, i & 1, i & 2);
}

Font::Font(const std::string& file, const Read& read) : name(path(file).stem()) {
  auto open = [&](const std::string& cut) -> const FontFile* {
    std::optional<std::string> bytes = read(cut);
    // Bytes that are no font throw here, whereas a damaged file of the machine counts as missing.
    return bytes ? &FontFile::Open(cut, std::move(*bytes)) : nullptr;
  };
  for (int i = 0; i < 4; ++i) cuts_[i] = FindCut(file, i & 1, i & 2, open);
}

const std::shared_ptr<const Font>& Font::Default() {
  static const std::shared_ptr<const Font> font = std::make_shared<Font>("NotoSans-Regular");
  return font;
}

Font::Cut Font::CutFor(char32_t character, bool bold, bool italic) const {
  const int style = (bold ? 1 : 0) + (italic ? 2 : 0);
  const Cut& own = cuts_[style];
  if (own.file->Has(character) || !Shows(character)) return own;
  static std::unordered_map<char32_t, Cut> standIns[4];  // the search takes long
  auto [other, isNew] = standIns[style].try_emplace(character);
  if (isNew) other->second = StandIn(character, bold, italic);
  // An empty cut stays in the map too, so a search without result is not repeated and the font's
  // own cut serves.
  return other->second.file ? other->second : own;
}

float Font::Ascent() const { return cuts_[0].file->ascent; }
float Font::Descent() const { return cuts_[0].file->descent; }
