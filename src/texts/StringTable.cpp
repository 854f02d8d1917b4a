/*
 * Holds the interface texts by id, built up in layers where later ones overwrite earlier ones:
 * shipped English, cached English, then the same two for the player's language, and last a table
 * just received for it. The first load waits for the saved settings; after that a language change
 * or a table from the server rebuilds everything and raises StringsTableHandlers. The cached files
 * count only while cachedAtTime_ is later than the build time.
 */
#include "texts/StringTable.h"

#include "core/BuildTime.h"
#include "diagnostics/VNOutput.h"
#include "engine/content/ContentFile.h"
#include "engine/language/CRCUtils.h"
#include "engine/language/Notation.h"
#include "engine/objects/Members.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"
#include "net/GameServer4X.h"
#include "net/ServerTime.h"
#include "protocol/Body.h"
#include "protocol/ProtocolError.h"
#include "protocol/StringTable.h"
#include "saving/PropertyStore.h"
#include "texts/Language.h"

MEMBERS(StringTable)

namespace {

constexpr std::string_view kCachedTime = "StringTableCachedTime";
constexpr std::string_view kCachePrefix = "Text-";

std::string ShippedFile(Languages language) { return "strings/" + EnumName(language) + ".json"; }
std::filesystem::path CacheFile(Languages language) {
  return Folders::persistentData / (std::string(kCachePrefix) + EnumName(language));
}

void RemoveCachedFiles() {
  // With an error code, a folder that can't be opened gives an empty range instead of an
  // exception.
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(Folders::persistentData, error)) {
    // Other files share this folder, so only names with the prefix that CacheFile uses may go.
    if (!entry.path().filename().string().starts_with(kCachePrefix)) continue;
    std::filesystem::remove(entry.path(), error);
  }
}

std::optional<Server::StringTable> ReadShipped(Languages language) {
  auto file = ContentBytes::Find(ShippedFile(language));
  if (!file) return {};
  Server::StringTable table{.language = language};
  ContentFile(*file).Value().ForEach([&](const std::string& id, const ContentValue& text) {
    table.strings.push_back({.id = id, .content = text.Text()});
  });
  return table;
}

std::optional<Server::StringTable> ReadCached(Languages language) {
  std::optional<std::string> bytes = Files::Read(CacheFile(language));
  if (!bytes) return {};
  try {
    return ReadBody<Server::StringTable>(*bytes);
  } catch (const ProtocolError& error) {
    VNOutput::LogError("Unusable texts in " + CacheFile(language).string() + ": " + error.what());
    // A damaged file counts as none, and the shipped texts remain in use.
    return {};
  }
}

std::string Missing(Strings id) {
  VNOutput::LogError(
      "String not found in string table, converting enum to string! This can allocates a lot. "
      "Ensure stringID is in the string table and component is not using an empty ID.");
  return Format("<color=#ff0000>Missing:{0}</color>", id);
}

/// What has no text stays as in English.
void SetNotation(const Dictionary<Strings, std::string>& texts) {
  using enum Strings;
  auto text = [&](Strings id) {
    const std::string* found = texts.Find(id);
    return found ? *found : std::string();
  };
  Notation notation;
  // Decimal sign and separator change together or not at all: a new decimal sign beside the
  // English separator could make numbers ambiguous.
  if (const std::string decimal = text(CULTURE_NUMBER_DECIMAL); !decimal.empty()) {
    notation.decimal = decimal;
    notation.group = text(CULTURE_NUMBER_SEPARATOR);
  }
  for (Strings month : {MENU_MONTH_ABBREV_JAN, MENU_MONTH_ABBREV_FEB, MENU_MONTH_ABBREV_MAR,
                        MENU_MONTH_ABBREV_APR, MENU_MONTH_ABBREV_MAY, MENU_MONTH_ABBREV_JUN,
                        MENU_MONTH_ABBREV_JUL, MENU_MONTH_ABBREV_AUG, MENU_MONTH_ABBREV_SEP,
                        MENU_MONTH_ABBREV_OCT, MENU_MONTH_ABBREV_NOV, MENU_MONTH_ABBREV_DEC}) {
    notation.months.push_back(text(month));
  }
  // A month is found by its position, so a single gap discards the whole list.
  if (std::ranges::count(notation.months, "") > 0) notation.months.clear();
  Notation::ofPlayer = notation;
}

}  // namespace

Global<Event<>> StringTable::StringsTableHandlers;
Global<std::string> StringTable::Hash;

std::string StringTable::GetString(Strings id) {
  // Id 0 means no text and gives an empty one without an error. Any other id is its own fallback,
  // so a failure is reported under its name.
  return id == Strings() ? std::string() : GetStringWithDefault(id, id);
}

std::string StringTable::GetString(std::int32_t id) {
  // Before the first load there is nothing to look in, and the answer is empty rather than a red
  // text.
  if (!Instance || !Instance->texts_) return {};
  const std::string* text = Instance->texts_->Find(Strings(id));
  return text ? *text : Format("<color=#ff0000>{0}</color>", Strings(id));
}

std::string StringTable::GetStringWithDefault(Strings id, Strings otherwise) {
  if (!Instance || !Instance->texts_) return {};
  const std::string* text = Instance->texts_->Find(id);
  if (!text) text = Instance->texts_->Find(otherwise);
  // If the fallback is missing as well, the red text names the id first asked for.
  return text ? *text : Missing(id);
}

Wait StringTable::WaitForStrings() {
  return Until([] { return Instance && Instance->texts_; });
}

void StringTable::OnStart() {
  PropertyStore::AddSaveHandler(
      {this, [this](PropertyList& list) { list.AddProperty(kCachedTime, cachedAtTime_); }});
  // The time has to be restored before the cache is judged; LoadFirst therefore waits until the
  // settings are loaded.
  PropertyStore::AddLoadHandler({this, [this](const PropertyList& list, bool) {
                                   cachedAtTime_ = list.AsLong(kCachedTime, 0);
                                 }});
  GameServer4X::_onStringTable += {this, &StringTable::ReceiveStringTable};
  Language::OnLanguageChanged += {this, &StringTable::LanguageChangedHandler};
  StartTask(LoadFirst());
}

Task StringTable::LoadFirst() {
  co_await Language::WaitOnLanguage();
  // No event is raised here; WaitForStrings is the way to learn of the first texts.
  LoadLocalStrings();
}

void StringTable::LanguageChangedHandler() {
  // The event also comes for changes to chat, which need no new texts.
  if (Language::GetLanguage(LanguagePurpose::UI) == language_) return;
  LoadLocalStrings();
  StringsTableHandlers();
  // The local texts bridge the time until the answer reaches ReceiveStringTable.
  GameServer4X::Send(Server::StringsRequest{.language = language_});
}

bool StringTable::CacheIsNewer() const { return cachedAtTime_ > BuildTime::BuildTimeMS(); }

/// English stands in for what the language has no text of.
void StringTable::LoadLocalStrings() {
  language_ = Language::GetLanguage(LanguagePurpose::UI);
  // Starting empty keeps texts of the former language from showing through where the new one has
  // gaps.
  texts_.reset();
  AddLocal(Languages::EnglishUS);
  if (language_ != Languages::EnglishUS) {
    Hash = std::string();  // the server must not take these texts for those of the language
    AddLocal(language_);
  }
  if (texts_) return;
  VNOutput::LogError("Unable to load strings file: " + ShippedFile(Languages::EnglishUS));
}

void StringTable::AddLocal(Languages language) {
  Add(ReadShipped(language));
  // The cache goes on top of the shipped texts, so an incomplete cached table still leaves those
  // below it.
  if (CacheIsNewer()) Add(ReadCached(language));
}

void StringTable::ReceiveStringTable(const Server::StringTable& table) {
  // This comes before the reload, because an English table sent in place of another language gets
  // into the texts only through the cache.
  SaveToCache(table);
  const bool isChosen = table.language == Language::GetLanguage(LanguagePurpose::UI);
  // A server without the player's language sends English, with names that only it knows.
  if (!isChosen && table.language != Languages::EnglishUS) return;
  LoadLocalStrings();
  // Added directly as well, so that the new texts count even if the file could not be written.
  if (isChosen) Add(table);
  StringsTableHandlers();
}

void StringTable::SaveToCache(const Server::StringTable& table) {
  // The time stands for the files of all languages: those from before this program must not share
  // that of the new one.
  if (!CacheIsNewer()) RemoveCachedFiles();
  ByteBuffer body;
  WriteBody(table, body);
  // After a failed write the old time stays, so it never vouches for a file that isn't there.
  if (!Files::Write(CacheFile(table.language), body)) return;
  cachedAtTime_ = ServerTime::CurrentTimeMS();
  PropertyStore::Save();
}

/// Above those that are there.
void StringTable::Add(const std::optional<Server::StringTable>& table) {
  if (!table) return;
  // The table added last decides the hash, which is why the player's language comes after English.
  Hash = table->hash;
  if (!texts_) texts_.emplace();
  // The key is the checksum of the name with its case kept. A name that is already there gets the
  // new text.
  for (const Server::LocalisedString& text : table->strings) {
    auto id = Strings(CRCUtils::GenerateInt(text.id.value_or(""), CRCUtils::Case::AsIs));
    (*texts_)[id] = text.content.value_or("");
  }
  // Runs on the merged texts, so a table without number signs or months uses those of the layers
  // below.
  SetNotation(*texts_);
}
