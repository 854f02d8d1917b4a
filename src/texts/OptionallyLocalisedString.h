#pragma once

#include <string>
#include <vector>

#include "enums/Strings.h"

namespace Server {
struct OptionallyLocalisedString;
}

/// A text that is put together when it is shown, in the player's language then: a text of the
/// string table or one as it stands, with others in the places of {0}, {1} and so on.
///
///   OptionallyLocalisedString question(Strings::ALLIANCE_KICK_CONFIRM, {member.Name});
class OptionallyLocalisedString {
 public:
  using Parameters = std::vector<OptionallyLocalisedString>;

  OptionallyLocalisedString() = default;
  OptionallyLocalisedString(Strings id, Parameters parameters = {});
  OptionallyLocalisedString(std::string text, Parameters parameters = {});
  OptionallyLocalisedString(const char* text) : OptionallyLocalisedString(std::string(text)) {}
  explicit OptionallyLocalisedString(const Server::OptionallyLocalisedString& record);

  void AddParameter(OptionallyLocalisedString parameter);

  /// False for the text NONE and the empty text.
  bool HasContent() const;
  /// A text whose places don't fit its parameters is shown as it stands.
  std::string ToString() const;

 private:
  Strings id_{};  // 0 for a text as it stands
  std::string text_;
  Parameters parameters_;
};

inline std::string ToText(const OptionallyLocalisedString& text) { return text.ToString(); }
