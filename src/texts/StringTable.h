#pragma once

#include <optional>

#include "core/MonoSingleton.h"
#include "engine/language/Dictionary.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "enums/Strings.h"

class PropertyList;
enum class Languages : std::int32_t;
namespace Server {
struct StringTable;
}

/// The texts of the interface in the player's language, by id. The program brings its own along;
/// the server's count before them, and stay on the device until there is a newer program.
class StringTable : public MonoSingleton<StringTable> {
 public:
  /// Where there is no such text, this says so in red.
  static std::string GetString(Strings id);
  /// The same for an id that the server sent, about which nobody is told.
  static std::string GetString(std::int32_t id);
  static std::string GetStringWithDefault(Strings id, Strings otherwise);

  static Wait WaitForStrings();

  /// The texts were replaced.
  static Global<Event<>> StringsTableHandlers;
  /// The version of the server's texts, as it names it.
  static Global<std::string> Hash;

 protected:
  void OnStart() override;

 private:
  using Texts = Dictionary<Strings, std::string>;

  Task LoadFirst();
  void LanguageChangedHandler();
  bool CacheIsNewer() const;
  void LoadLocalStrings();
  void ReceiveStringTable(const Server::StringTable& table);
  void SaveToCache(const Server::StringTable& table);
  void AddLocal(Languages language);
  void Add(const std::optional<Server::StringTable>& table);

  std::optional<Texts> texts_;
  Languages language_{};           // that the texts are for
  std::int64_t cachedAtTime_ = 0;  // the last time by the server's clock; 0: never
};
