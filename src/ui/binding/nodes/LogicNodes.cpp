/*
 * Answers yes-or-no questions about bound values, and gives the length of a list. Nodes with two
 * inputs share one Refresh, which writes what their Answer returns; those that need an order get
 * it from CompareInputs. Nodes with a list of flags share only their fields and bring their own
 * Refresh. Results leave through Bindable fields.
 */
#include <algorithm>

#include "engine/language/DateTime.h"
#include "ui/binding/BinderNode.h"

namespace {

/// Answers a question about two values of any kind.
class ComparisonNode : public BinderNode {
 public:
  BindReference First, Second;
  Bindable<bool> Output;

  void Refresh() override { Output = Answer(); }

 protected:
  virtual bool Answer() const = 0;
  /// Below 0 when the first comes first; nothing where the two have no order. A missing second
  /// value comes before every other.
  std::optional<int> CompareInputs() const;
};

/// Answers a question about a list of flags; those that are not set are left out.
class FlagsNode : public BinderNode {
 public:
  std::vector<BindReference> Inputs;
  Bindable<bool> Output;
};

}  // namespace

MEMBERS(ComparisonNode, First, Second, Output)
MEMBERS(FlagsNode, Inputs, Output)

namespace {

// Gives no order unless both values can be read as T, so the caller can go on to try another type.
template <class T>
std::optional<int> OrderAs(const BindReference& a, const BindReference& b) {
  std::optional<T> first = a.Get<T>(), second = b.Get<T>();
  if (!first || !second) return std::nullopt;
  // The difference of two yes-or-no results: 2 and 5 give 0 - 1 = -1, 5 and 2 give 1, equal values
  // give 0. T needs no operator but "less than".
  return (*second < *first) - (*first < *second);
}

}  // namespace

// The first input is tested before the second, so two missing values have no order. After that the
// types are tried in turn, and the first that fits both inputs decides.
std::optional<int> ComparisonNode::CompareInputs() const {
  if (First.IsNull()) return std::nullopt;
  if (Second.IsNull()) return 1;
  if (std::optional<int> order = OrderAs<double>(First, Second)) {
    // A double can't tell all large whole numbers apart: 9007199254740993 and 9007199254740992
    // become the same one. A tie is therefore decided by comparing them as 64-bit integers.
    return *order != 0 ? order : OrderAs<std::int64_t>(First, Second);
  }
  for (auto order : {&OrderAs<DateTime>, &OrderAs<TimeSpan>}) {
    if (std::optional<int> known = order(First, Second)) return known;
  }
  // Text is the last resort. It is compared character by character, so "B" comes before "a".
  return OrderAs<std::string>(First, Second);
}

namespace {

// The expression is pasted into the body of Answer, so it can use First, Second and CompareInputs.
// A comma in it must stand within parentheses, or the macro would take it for a further argument.
#define COMPARISON_NODE(Name, answer)               \
  class Name : public ComparisonNode {              \
    bool Answer() const override { return answer; } \
  };                                                \
  MEMBERS(Name)

// In the ordering nodes, value_or picks the number that makes the answer false when there is no
// order. That is 0 for the strict ones, but -1 for "greater or equal", which 0 would make true.
COMPARISON_NODE(LogicalAnd, Read<bool>(First) && Read<bool>(Second))
COMPARISON_NODE(LogicalOr, Read<bool>(First) || Read<bool>(Second))
COMPARISON_NODE(LogicalGreaterThan, CompareInputs().value_or(0) > 0)
COMPARISON_NODE(LogicalGreaterOrEqual, CompareInputs().value_or(-1) >= 0)
COMPARISON_NODE(LogicalLessThan, CompareInputs().value_or(0) < 0)
COMPARISON_NODE(Equality, BindReference::AreSame(First, Second))
COMPARISON_NODE(EnumIntEquality, Read<int>(First) == Read<int>(Second))

class LogicalNot : public BinderNode {
 public:
  BindReference Input;
  Bindable<bool> Output;
  void Refresh() override { Output = !Read<bool>(Input); }
};
MEMBERS(LogicalNot, Input, Output)

class IsNull : public BinderNode {
 public:
  BindReference Input;
  Bindable<bool> Output;
  void Refresh() override { Output = Input.IsNull(); }
};
MEMBERS(IsNull, Input, Output)

class LogicalAndMultiple : public FlagsNode {
  void Refresh() override {
    // A flag that isn't set counts as true here, so it can't spoil the result; an empty list gives
    // true.
    Output = std::all_of(Inputs.begin(), Inputs.end(),
                         [](const BindReference& one) { return !one || Read<bool>(one); });
  }
};
MEMBERS(LogicalAndMultiple)

class LogicalAnyOf : public FlagsNode {
  void Refresh() override {
    // An empty list gives false.
    Output = std::any_of(Inputs.begin(), Inputs.end(), &BinderNode::Read<bool>);
  }
};
MEMBERS(LogicalAnyOf)

/// Whether one of the others has the item's value.
class LogicalInSet : public FlagsNode {
 public:
  BindReference Item;
  void Refresh() override {
    // A missing item is in no set, even if one of the inputs is missing as well.
    Output = !Item.IsNull() &&
             std::any_of(Inputs.begin(), Inputs.end(), [this](const BindReference& one) {
               return BindReference::AreSame(Item, one);
             });
  }
};
MEMBERS(LogicalInSet, Item)

/// Which of up to six options the input is: of several alike the first.
class LogicalToggle : public BinderNode {
 public:
  BindReference Input;
  std::vector<BindReference> Options;
  Bindable<bool> AnyMatch, MatchFirst, MatchSecond, MatchThird, MatchFourth, MatchFifth, MatchSixth;

  void Refresh() override {
    // The position in this table ties each output to the option with the same index.
    Bindable<bool>* const outputs[] = {&MatchFirst,  &MatchSecond, &MatchThird,
                                       &MatchFourth, &MatchFifth,  &MatchSixth};
    const auto match = std::find_if(Options.begin(), Options.end(), [this](const auto& option) {
      return BindReference::AreSame(Input, option);
    });
    // A match beyond the sixth option still counts here, though no single output shows it.
    AnyMatch = match != Options.end();
    // All six are written each time, which clears the former match. The test against the end is
    // needed: with two options and no match, the distance is 2 and would switch on MatchThird.
    for (std::ptrdiff_t i = 0; i < std::ssize(outputs); ++i) {
      *outputs[i] = match != Options.end() && i == match - Options.begin();
    }
  }
};
MEMBERS(LogicalToggle, Input, Options, AnyMatch, MatchFirst, MatchSecond, MatchThird, MatchFourth,
        MatchFifth, MatchSixth)

/// Keeps the last length while there is no list.
class ListLength : public BinderNode {
 public:
  BindReference InputList;
  Bindable<int> Length;
  void Refresh() override {
    if (std::optional<int> length = InputList.Length()) Length = *length;
  }
};
MEMBERS(ListLength, InputList, Length)

}  // namespace
