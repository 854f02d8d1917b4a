/*
 * Turns the descriptor of one protobuf field into pieces of C++ source: the member's name, type
 * and initial value, its form and tag on the wire, and the condition for writing it. Problem
 * returns a message for a kind of field that isn't supported and an empty text otherwise; the
 * other methods don't check again. Type, Initial and IsWritten are put together from ElementType,
 * Default and Name. The hashed option runs through them all: it lets an integer field appear in
 * C++ as an enumeration.
 */
#include "Field.h"

#include <set>

#include "options.pb.h"

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;

// Appends an underscore to a keyword, so "default" becomes "default_". Default sends enumeration
// members through here too, so both kinds of name are changed by one rule.
std::string MemberName(const std::string& name) {
  static const std::set<std::string> kKeywords{
      "class",    "default", "delete",   "enum",     "export", "friend", "new",
      "operator", "private", "public",   "register", "short",  "signed", "static",
      "struct",   "switch",  "template", "this",     "union",  "using",  "virtual"};
  return kKeywords.count(name) ? name + "_" : name;
}

std::string TypeName(const std::string& fullName) {
  // Only the first dot is turned, so the name should be one package and one type: "pack.Item"
  // gives "::pack::Item".
  const std::size_t dot = fullName.find('.');
  return "::" + fullName.substr(0, dot) + "::" + fullName.substr(dot + 1);
}

// The descriptor is kept by reference, so the pool that owns it must outlive the Field.
Field::Field(const FieldDescriptor& field)
    : field_(field), hashed_(field.options().GetExtension(::hashed)) {}

std::string Field::Problem() const {
  switch (field_.type()) {
    case FieldDescriptor::TYPE_INT32:
    case FieldDescriptor::TYPE_SINT32:
      break;
    case FieldDescriptor::TYPE_INT64:
    case FieldDescriptor::TYPE_BOOL:
    case FieldDescriptor::TYPE_FLOAT:
    case FieldDescriptor::TYPE_ENUM:
      if (!hashed_.empty()) return "only int32 and sint32 hold hashed enumerations";
      break;
    case FieldDescriptor::TYPE_STRING:
    case FieldDescriptor::TYPE_MESSAGE:
      return field_.is_required() ? "a text or record is optional or repeated" : "";
    default:
      return std::string("no field is of type ") + field_.type_name();
  }
  // Required and repeated numbers pass as they are. An optional one needs a default because
  // IsWritten compares the member with it.
  const bool isComplete = !field_.is_optional() || field_.has_default_value();
  return isComplete ? "" : "an optional number names its default";
}

std::string Field::Name() const { return MemberName(field_.name()); }

// Whether a record is another one or has it somewhere inside.
static bool Holds(const Descriptor& record, const Descriptor& part,
                  std::set<const Descriptor*>& seen) {
  if (&record == &part) return true;
  // Records may refer to each other in circles that never reach the part; without this set the
  // search would not end.
  if (!seen.insert(&record).second) return false;
  for (int i = 0; i < record.field_count(); ++i) {
    const Descriptor* const inner = record.field(i)->message_type();
    if (inner && Holds(*inner, part, seen)) return true;
  }
  return false;
}

std::string Field::ElementType() const {
  if (!hashed_.empty()) return "::" + hashed_;
  switch (field_.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return "std::int32_t";
    case FieldDescriptor::CPPTYPE_INT64:
      return "std::int64_t";
    case FieldDescriptor::CPPTYPE_STRING:
      return "std::string";
    case FieldDescriptor::CPPTYPE_ENUM:
      return TypeName(field_.enum_type()->full_name());
    case FieldDescriptor::CPPTYPE_MESSAGE:
      return TypeName(field_.message_type()->full_name());
    default:
      // For bool and float protobuf's own names are also the C++ ones.
      return field_.cpp_type_name();
  }
}

std::string Field::Type() const {
  if (field_.is_repeated()) return "std::vector<" + ElementType() + ">";
  if (const Descriptor* const record = field_.message_type()) {
    std::set<const Descriptor*> seen;
    // True if the field's record leads back to the record it stands in, as with a Node that has a
    // Node inside. C++ can't place such a type within itself by value, so OptionalRecord is told.
    // Repeated fields have returned above, as a vector.
    const bool isLoop = Holds(*record, *field_.containing_type(), seen);
    return "OptionalRecord<" + ElementType() + (isLoop ? ", false>" : ">");
  }
  const bool isText = field_.type() == FieldDescriptor::TYPE_STRING;
  // A text without a default keeps apart "absent" and "empty"; one with a default is a plain
  // string.
  return isText && !field_.has_default_value() ? "std::optional<std::string>" : ElementType();
}

std::string Field::Default() const {
  switch (field_.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return std::to_string(field_.default_value_int32());
    case FieldDescriptor::CPPTYPE_INT64:
      return std::to_string(field_.default_value_int64());
    case FieldDescriptor::CPPTYPE_BOOL:
      return field_.default_value_bool() ? "true" : "false";
    case FieldDescriptor::CPPTYPE_FLOAT:
      return std::to_string(field_.default_value_float());
    case FieldDescriptor::CPPTYPE_ENUM:
      return ElementType() + "::" + MemberName(field_.default_value_enum()->name());
    default:
      return "";
  }
}

std::string Field::Initial() const {
  const bool isPlain = !field_.is_repeated() && !field_.message_type() &&
                       field_.type() != FieldDescriptor::TYPE_STRING;
  // Protobuf would name the first member as default for an enumeration without one; the braces
  // give zero instead.
  if (!isPlain || (field_.enum_type() && !field_.has_default_value())) return "{}";
  if (hashed_.empty()) return " = " + Default();
  // An enum class takes a number in braces but not after "=": 7 gives "{7}", and 0 just "{}".
  return Default() == "0" ? "{}" : "{" + Default() + "}";
}

std::string Field::Form() const {
  switch (field_.type()) {
    case FieldDescriptor::TYPE_SINT32:
      // Zigzag keeps small negative numbers short: -1 travels as 1 and takes one byte, where a
      // plain int32 takes ten.
      return "Zigzag";
    case FieldDescriptor::TYPE_FLOAT:
      return "Fixed";
    case FieldDescriptor::TYPE_STRING:
      return "Text";
    case FieldDescriptor::TYPE_ENUM:
      return "Member";
    case FieldDescriptor::TYPE_MESSAGE:
      return "Record";
    default:
      return "Plain";
  }
}

std::string Field::IsWritten() const {
  // An empty text means that there is no condition: the field is required, repeated or has no
  // default.
  if (!field_.is_optional() || !field_.has_default_value()) return "";
  const std::string member = "this->" + Name();
  if (field_.type() == FieldDescriptor::TYPE_STRING) return "!" + member + ".empty()";
  if (field_.type() == FieldDescriptor::TYPE_BOOL) return member;
  // A default of 5 gives "this->count != 5" for a field count. If hashed names Stats, the right
  // side is "::Stats{5}", since an enum class can't be compared with a bare number.
  return member + " != " + (hashed_.empty() ? Default() : ElementType() + "{" + Default() + "}");
}

std::uint32_t Field::Tag() const {
  const bool isFixed = field_.type() == FieldDescriptor::TYPE_FLOAT;
  const bool hasLength = field_.message_type() || field_.type() == FieldDescriptor::TYPE_STRING;
  // The field number stands above three bits of wire type: a text with number 3 has 3 * 8 + 2 =
  // 26, a float with number 4 has 37. Repetition isn't looked at, so a repeated number has the tag
  // of a single one, not that of a packed list.
  return field_.number() << 3 | (isFixed ? 5 : hasLength ? 2 : 0);
}
