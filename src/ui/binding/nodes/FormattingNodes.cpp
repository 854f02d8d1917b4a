// Nodes that put texts together.
#include "definitions/CatalogueDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/Format.h"
#include "enums/Strings.h"
#include "texts/LanguageUtils.h"
#include "texts/StringTable.h"
#include "ui/binding/FormatValues.h"
#include "ui/binding/nodes/MathNodes.h"
#include "ui/formatting/TextFormatting.h"
#include "ui/formatting/TimeFormatting.h"

namespace {

/// "{0} of {1}" with the values of other inputs.
class StringFormatter : public BinderNode {
 public:
  // The pattern is read again on each Refresh, together with the values of Arguments.
  BindReference String;
  std::vector<BindReference> Arguments;
  Bindable<std::string> Output;

  void Refresh() override { Output = FormatValues(Read<std::string>(String), Arguments); }
};
MEMBERS(StringFormatter, String, Arguments, Output)

/// "{0:dd/MM/yyyy}" with moments in the device's time.
class DateStringFormatter : public BinderNode {
 public:
  BindReference String;
  std::vector<BindReference> Dates;
  Bindable<std::string> Output;

  void Refresh() override {
    std::vector<DateTime> times;
    // The moments are turned to the device's time before they are formatted, so day and hour in
    // the text are local ones. The order of Dates is kept: the first fills {0}, the second {1}.
    for (const BindReference& date : Dates) times.push_back(Read<DateTime>(date).ToLocalTime());
    const std::vector<FormatArgument> arguments(times.begin(), times.end());
    Output = FormatWith(Read<std::string>(String), arguments);
  }
};
MEMBERS(DateStringFormatter, String, Dates, Output)

/// "12,345", and from a threshold on "12.3K".
template <class N>
class NumberFormatter : public BinderNode {
  TEMPLATE_MEMBERS(NumberFormatter, Number, Output, abbreviate, abbreviateThreshold, decimalPlaces,
                   commaSeparate)

 public:
  // Read as N, so the subclass for long numbers keeps all 64 bits up to the choice of format.
  BindReference Number;
  Bindable<std::string> Output;
  bool abbreviate = true, commaSeparate = true;
  int abbreviateThreshold = 10'000, decimalPlaces = 1;

  void Refresh() override {
    const N number = Read<N>(Number);
    // The threshold itself is already shortened: with the defaults 9,999 is written in full and
    // 10,000 is not. The sign counts in the comparison, so with a positive threshold a negative
    // number is written in full, however large it is.
    if (abbreviate && number >= abbreviateThreshold) {
      Output = LanguageUtils::FormatAbbreviated(static_cast<double>(number), decimalPlaces);
    } else {
      // The comma setting matters only here; the shortened form doesn't look at it.
      Output = commaSeparate ? LanguageUtils::FormatNumber(number) : ToText(number);
    }
  }
};
// These give the template fixed number types and names of their own. The fields are listed in the
// base's TEMPLATE_MEMBERS, so MEMBERS names none here.
class NumberStringFormatter : public NumberFormatter<int> {};
class LongStringFormatter : public NumberFormatter<std::int64_t> {};
MEMBERS(NumberStringFormatter)
MEMBERS(LongStringFormatter)

/// "99+" for what is above the limit.
class NumberCutOffFormatter : public ConversionNode<int, std::string> {
 public:
  int cutOff = 0;  // none
 protected:
  std::string Compute(int number) const override {
    // Only numbers above the limit are cut: with a cutOff of 99, 99 stays "99" and 100 becomes
    // "99+". A cutOff of 0 or below turns the limit off.
    return cutOff > 0 && number > cutOff ? ToText(cutOff) + "+" : ToText(number);
  }
};
MEMBERS(NumberCutOffFormatter, cutOff)

/// "+ 5"
class NumberDeltaFormatter : public BinderNode {
 public:
  BindReference Number;
  Bindable<std::string> Output;
  // withSpace has an effect only where there is a sign; prefixOnZero decides whether 0 has one.
  bool withSpace = true, integer = false, prefixOnZero = true, hideIfZero = false;

  void Refresh() override {
    float number = Read<float>(Number);
    // The fraction is cut off before the tests for 0, so with `integer` 0.7 and -0.7 both count as
    // 0 and can be hidden.
    if (integer) number = std::trunc(number);
    if (number == 0 && hideIfZero) {
      Output = "";
      return;
    }
    const bool hasSign = number != 0 || prefixOnZero;
    // Zero takes the plus when it has a sign at all. The number itself is written without its sign
    // below, or -5 would show two minus signs instead of "- 5".
    const std::string sign = !hasSign ? "" : number < 0 ? "-" : "+";
    Output = sign + (hasSign && withSpace ? " " : "") + ToText(std::abs(number), "0.##");
  }
};
MEMBERS(NumberDeltaFormatter, Number, Output, withSpace, integer, prefixOnZero, hideIfZero)

/// "26%". A negative number shows its sign only with `prefix`.
class NumberPercentFormatter : public BinderNode {
 public:
  BindReference Number;
  Bindable<std::string> Output;
  // While `integer` is on, decimalPlaces has no effect; withSpace has one only together with
  // `prefix`.
  bool integer = true, prefix = false, withSpace = false, multiplyBy100 = false, floor = false;
  int decimalPlaces = 1;

  void Refresh() override {
    float number = Read<float>(Number) * (multiplyBy100 ? 100 : 1);
    // Rounding down comes after the scaling: 0.256 with multiplyBy100 becomes 25.6 and then 25. It
    // goes towards the lower number, so -2.5 becomes -3.
    if (floor) number = std::floor(number);
    const std::string sign = !prefix ? "" : number < 0 ? "-" : "+";
    // Gives "N0" for whole numbers and, with the default of one decimal place, "N1" otherwise.
    const std::string pattern = "N" + ToText(integer ? 0 : decimalPlaces);
    Output = sign + (prefix && withSpace ? " " : "") + ToText(std::abs(number), pattern) + "%";
  }
};
MEMBERS(NumberPercentFormatter, Number, Output, integer, prefix, withSpace, multiplyBy100, floor,
        decimalPlaces)

class NumberOrdinalFormatter : public BinderNode {
 public:
  BindReference Number;
  Bindable<std::string> Output;
  void Refresh() override { Output = ToText(Read<int>(Number)); }
};
MEMBERS(NumberOrdinalFormatter, Number, Output)

class DurationFormatter : public BinderNode {
 public:
  BindReference Duration;
  Bindable<std::string> Formatted;
  bool dynamicDuration = false, largestUnitOnly = false, includeLeadingZeros = false,
       useLongStrings = false;

  void Refresh() override {
    // The braces fill the options by position, so the four flags must stay in the order in which
    // the options type declares them.
    Formatted = TimeFormatting::LocaliseDuration(
        Read<TimeSpan>(Duration),
        {dynamicDuration, largestUnitOnly, includeLeadingZeros, useLongStrings});
  }
};
MEMBERS(DurationFormatter, Duration, Formatted, dynamicDuration, largestUnitOnly,
        includeLeadingZeros, useLongStrings)

class MemoryFormatter : public ConversionNode<int, std::string> {
  std::string Compute(int bytes) const override {
    // The cast reads a negative number as a size above 2 GiB: -2147483648 becomes 2147483648
    // bytes.
    return VNOutput::FormatMemorySize(static_cast<std::uint32_t>(bytes));
  }
};
MEMBERS(MemoryFormatter)

/// "[12,40]"; keeps its last text while there is no place.
class LocationFormatter : public BinderNode {
 public:
  BindReference Location;
  Bindable<std::string> Output;

  void Refresh() override {
    // The input may hold either kind of vector. The flat one is tried first; of the other, only x
    // and y are used.
    if (std::optional<Vector2> flat = Location.Get<Vector2>()) {
      Output = TextFormatting::FormatLocation(*flat);
    } else if (std::optional<Vector3> place = Location.Get<Vector3>()) {
      Output = TextFormatting::FormatLocation({place->x, place->y});
    }
  }
};
MEMBERS(LocationFormatter, Location, Output)

class LanguageFormatter : public ConversionNode<Languages, std::string> {
 public:
  Strings defaultLanguageKey = Strings::NONE;

 protected:
  std::string Compute(Languages language) const override {
    // A language without a definition gets the text of defaultLanguageKey instead of a name.
    if (auto known = GameDefinitions::LanguageDefinitions[language]) return known->name;
    return StringTable::GetString(defaultLanguageKey);
  }
};
MEMBERS(LanguageFormatter, defaultLanguageKey)

class EnumToString : public BinderNode {
 public:
  BindReference First;
  Bindable<std::string> Output;
  // The reference itself makes the text, so the node needn't know which enum it is given.
  void Refresh() override { Output = First.GetText(); }
};
MEMBERS(EnumToString, First, Output)

/// A text of the game, in the language at the time when the node is enabled.
class LocalisedString : public BinderNode {
 public:
  Strings Identifier = Strings::NONE;
  Bindable<std::string> Output;
  // The node writes Output only here, so a changed Identifier shows after the next Refresh.
  void Refresh() override { Output = StringTable::GetString(Identifier); }
};
MEMBERS(LocalisedString, Identifier, Output)

}  // namespace
