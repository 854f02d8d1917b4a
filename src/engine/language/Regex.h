#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// A pattern that is none, or that would take too long on a text.
struct RegexError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// A regular expression, in the dialect that the server writes. Letters, digits and the like are
/// those of every script. Every operation may throw RegexError.
class Regex {
 public:
  enum class Case { Exact, Ignored };
  /// The match, then each group, as parts of the text; a group that took no part has no data().
  using Match = std::vector<std::string_view>;

  explicit Regex(std::string_view pattern, Case letters = Case::Exact);

  /// Somewhere in the text.
  bool IsFoundIn(std::string_view text) const;
  bool MatchesAllOf(std::string_view text) const;
  std::vector<Match> FindAll(std::string_view text) const;
  /// With every match replaced by `with`, as it stands.
  std::string Replace(std::string_view text, std::string_view with) const;

 private:
  struct Pattern;
  std::shared_ptr<const Pattern> pattern_;
};
