/*
 * Turns each input into an argument by the type it reads, then formats them in the order of the
 * inputs.
 */
#include "ui/binding/FormatValues.h"

#include <deque>

#include "engine/language/DateTime.h"
#include "engine/language/Format.h"

std::string FormatValues(std::string_view format, const std::vector<BindReference>& inputs) {
  // The arguments refer to these values; a vector would move them as it grows, a deque does not
  // when adding at its end.
  std::deque<std::string> texts;  // their addresses stay
  std::deque<Number> numbers;
  std::deque<DateTime> times;
  std::vector<FormatArgument> arguments;
  for (const BindReference& input : inputs) {
    const FieldType* type = input ? input.Reads() : nullptr;
    if (type && type->type == typeid(float)) {
      arguments.emplace_back(numbers.emplace_back(*input.Get<float>()));
    } else if (type && type->type == typeid(int)) {
      arguments.emplace_back(numbers.emplace_back(*input.Get<int>()));
    } else if (type && type->type == typeid(std::int64_t)) {
      arguments.emplace_back(numbers.emplace_back(*input.Get<std::int64_t>()));
    } else if (type && type->type == typeid(DateTime)) {
      arguments.emplace_back(times.emplace_back(*input.Get<DateTime>()));
    } else {
      // An unset input still takes its place, so the later ones keep their numbers: with the
      // second of three unset, {2} is still the third.
      arguments.emplace_back(texts.emplace_back(input.GetText()));
    }
  }
  return FormatWith(format, arguments);
}
