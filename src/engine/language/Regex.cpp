/*
 * Rewrites a pattern from the server's dialect into ICU's, compiles it once, and runs it over
 * UTF-8 text in place. Each operation builds its own Search, which holds the matcher and its
 * position, so copies of a Regex can share one compiled pattern. ICU reports failures through a
 * status, which Check turns into a RegexError. Replace builds on FindAll, whose matches are views
 * into the caller's text and must not outlive it.
 */
#include "engine/language/Regex.h"

#include <unicode/regex.h>

namespace {

/// Work on one text after which a pattern is given up, in steps of about a millisecond.
constexpr int kLongestRun = 200;

void Check(UErrorCode status) {
  if (U_FAILURE(status))
    throw RegexError(std::string("Regular expression: ") + u_errorName(status));
}

/// Inside brackets the library takes "[" and "&&" for operations on sets, and does not take "]" for
/// itself at the beginning. The server's dialect knows nothing of that.
std::string Translate(std::string_view pattern) {
  // "[a[b]" becomes "[a\[b]", and "[]a]" becomes "[\]a]". Of "&&" the second one gets the
  // backslash.
  std::string result;
  std::size_t bracket = pattern.npos;  // where the open one ends and its letters begin
  for (std::size_t i = 0; i < pattern.size(); ++i) {
    char c = pattern[i];
    bool inside = bracket != pattern.npos;
    if (inside && (c == '[' || (c == ']' && i == bracket) || (c == '&' && pattern[i - 1] == '&'))) {
      result += '\\';
    } else if (inside && c == ']') {
      bracket = pattern.npos;
    } else if (!inside && c == '[') {
      // A leading ^ is skipped, so in "[^]a]" the ] at index 2 still counts as the first letter.
      bracket = i + (pattern.substr(i + 1).starts_with('^') ? 2 : 1);
    }
    result += c;
    // An escaped character is copied unexamined, so "\[" opens no bracket and "\]" closes none.
    if (c == '\\' && i + 1 < pattern.size()) result += pattern[++i];
  }
  return result;
}

/// Runs a pattern over a text, in place.
class Search {
 public:
  Search(const icu::RegexPattern& pattern, std::string_view text) : text_(text) {
    UErrorCode status = U_ZERO_ERROR;
    utext_openUTF8(&input_, text.data() ? text.data() : "", std::int64_t(text.size()), &status);
    matcher_.reset(pattern.matcher(status));
    // Checked before the matcher is used, since a failure leaves none.
    Check(status);
    matcher_->setTimeLimit(kLongestRun, status);
    matcher_->reset(&input_);
    Check(status);
  }
  ~Search() { utext_close(&input_); }
  Search(const Search&) = delete;

  bool Next() {
    UErrorCode status = U_ZERO_ERROR;
    bool found = matcher_->find(status);
    Check(status);
    return found;
  }
  bool All() {
    UErrorCode status = U_ZERO_ERROR;
    bool matches = matcher_->matches(status);
    Check(status);
    return matches;
  }
  // Needs a match found before. Offsets count in the units of the opened text, here UTF-8 bytes,
  // so they cut text_ directly. A group that took no part starts at -1.
  std::string_view Group(int i) const {
    UErrorCode status = U_ZERO_ERROR;
    std::int64_t start = matcher_->start64(i, status), end = matcher_->end64(i, status);
    Check(status);
    return start < 0 ? std::string_view() : text_.substr(start, end - start);
  }
  int GroupCount() const { return matcher_->groupCount(); }

 private:
  std::string_view text_;
  UText input_ = UTEXT_INITIALIZER;
  std::unique_ptr<icu::RegexMatcher> matcher_;
};

}  // namespace

struct Regex::Pattern {
  std::unique_ptr<icu::RegexPattern> compiled;
};

Regex::Regex(std::string_view pattern, Case letters) {
  UErrorCode status = U_ZERO_ERROR;
  UParseError where;
  std::unique_ptr<icu::RegexPattern> compiled(icu::RegexPattern::compile(
      icu::UnicodeString::fromUTF8(Translate(pattern)),
      letters == Case::Ignored ? UREGEX_CASE_INSENSITIVE : 0, where, status));
  Check(status);
  pattern_ = std::make_shared<Pattern>(Pattern{std::move(compiled)});
}

bool Regex::IsFoundIn(std::string_view text) const {
  return Search(*pattern_->compiled, text).Next();
}

bool Regex::MatchesAllOf(std::string_view text) const {
  return Search(*pattern_->compiled, text).All();
}

std::vector<Regex::Match> Regex::FindAll(std::string_view text) const {
  std::vector<Match> matches;
  Search search(*pattern_->compiled, text);
  while (search.Next()) {
    Match match;
    // Group 0 is the whole match, which GroupCount() leaves out, hence the <=.
    for (int i = 0; i <= search.GroupCount(); ++i) match.push_back(search.Group(i));
    matches.push_back(std::move(match));
  }
  return matches;
}

std::string Regex::Replace(std::string_view text, std::string_view with) const {
  std::string result;
  std::size_t done = 0;
  for (const Match& match : FindAll(text)) {
    // The match points into `text`, so the distance between the pointers is its offset. With "#"
    // for each run of digits, "a1b22" becomes "a#b#".
    std::size_t start = match[0].data() - text.data();
    result.append(text.substr(done, start - done)).append(with);
    done = start + match[0].size();
  }
  return result.append(text.substr(done));
}
