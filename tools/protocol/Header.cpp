/*
 * Prints the generated header of one schema file. PrintHeader writes includes and forward
 * declarations first, then the enumerations, then one struct for each message, going through
 * PrintWithParts so that a struct is complete before another one holds it. Field supplies the
 * type, name and initial value of every member, and the comments of the schema travel along with
 * the declarations. The functions declared here, Read, Write and IsMember, get their bodies from
 * PrintSource, so the signatures on both sides have to change together.
 */
#include <set>
#include <string>

#include "Field.h"
#include "Generator.h"
#include "options.pb.h"

using google::protobuf::Descriptor;
using google::protobuf::EnumDescriptor;

namespace {

// The schema's own comments: those above a declaration, and the one behind it.
template <class Declaration>
google::protobuf::SourceLocation CommentsOf(const Declaration& declaration) {
  // Without source information the call returns false and location keeps its empty strings, so the
  // declaration simply goes without comments.
  google::protobuf::SourceLocation location;
  declaration.GetSourceLocation(&location);
  return location;
}

// The text still has the space that followed the // in the schema, so " a\n b\n" comes out as "///
// a" and "/// b".
void PrintComment(std::string text, Printer& out) {
  while (!text.empty()) {
    const std::size_t end = text.find('\n');
    out.Print("///$line$\n", "line", text.substr(0, end));
    // A last line without a newline empties the text here. Taking end + 1 there would wrap round
    // to 0, erase nothing and loop forever.
    text.erase(0, end == std::string::npos ? end : end + 1);
  }
}

// Keeps just the first line, since it stands behind a member and a second line would land in the
// code.
std::string Behind(const google::protobuf::SourceLocation& location) {
  const std::string& text = location.trailing_comments;
  return text.empty() ? "" : "  //" + text.substr(0, text.find('\n'));
}

void PrintEnumeration(const EnumDescriptor& enumeration, Printer& out) {
  out.Print("\n");
  PrintComment(CommentsOf(enumeration).leading_comments, out);
  out.Print("enum class $name$ : std::int32_t {\n", "name", enumeration.name());
  out.Indent();
  for (int i = 0; i < enumeration.value_count(); ++i) {
    const auto& member = *enumeration.value(i);
    PrintComment(CommentsOf(member).leading_comments, out);
    out.Print("$name$ = $value$,$comment$\n", "name", MemberName(member.name()), "value",
              std::to_string(member.number()), "comment", Behind(CommentsOf(member)));
  }
  out.Outdent();
  out.Print("};\nbool IsMember($name$ value);\n", "name", enumeration.name());
}

// 31 times the hash so far plus the next letter, for each letter of the name.
std::int32_t PacketId(const std::string& name) {
  // Unsigned arithmetic wraps at 2^32, where a signed overflow would be undefined. "Ab" gives 31 *
  // 65 + 98 = 2113; results from 2^31 up turn negative in the cast below.
  std::uint32_t id = 0;
  for (const char letter : name) id = 31 * id + static_cast<unsigned char>(letter);
  return static_cast<std::int32_t>(id);
}

void PrintRecord(const Descriptor& record, Printer& out) {
  out.Print("\n");
  PrintComment(CommentsOf(record).leading_comments, out);
  out.Print("struct $name$ {\n", "name", record.name());
  out.Indent();
  // The id comes from the short name alone, so renaming a message changes its id, while moving it
  // to another package does not.
  if (record.options().GetExtension(packet)) {
    out.Print("static constexpr std::int32_t PacketId = $id$;\n", "id",
              std::to_string(PacketId(record.name())));
    out.Print("static constexpr std::string_view PacketName = \"$name$\";\n\n", "name",
              record.name());
  }
  for (int i = 0; i < record.field_count(); ++i) {
    const Field field(*record.field(i));
    const auto comments = CommentsOf(*record.field(i));
    PrintComment(comments.leading_comments, out);
    out.Print("$type$ $name$$initial$;$comment$\n", "type", field.Type(), "name", field.Name(),
              "initial", field.Initial(), "comment", Behind(comments));
  }
  // The defaulted comparison takes in unknownFields like any other member.
  out.Print(
      "OptionalRecord<std::string> unknownFields{};\n\n"
      "void Read(const char* at, WireReader& in);\n"
      "char* Write(char* at, WireWriter& out) const;\n"
      "friend bool operator==(const $name$&, const $name$&) = default;\n",
      "name", record.name());
  out.Outdent();
  out.Print("};\n");
}

// A record comes after those of its file that it holds.
void PrintWithParts(const Descriptor& record, std::set<const Descriptor*>& printed, Printer& out) {
  // Marking the record before its parts are visited ends the recursion where records hold each
  // other: from A to B and back to A, B is printed first, then A.
  if (!printed.insert(&record).second) return;
  for (int i = 0; i < record.field_count(); ++i) {
    const Descriptor* const part = record.field(i)->message_type();
    // Fields that hold no message have a null message_type().
    if (part && part->file() == record.file()) PrintWithParts(*part, printed, out);
  }
  PrintRecord(record, out);
}

// A set, so that an enumeration named by several fields is declared once. Fields that name none
// add an empty string, which is taken out at the end.
std::set<std::string> HashedEnumerations(const FileDescriptor& file) {
  std::set<std::string> names;
  for (int i = 0; i < file.message_type_count(); ++i) {
    const Descriptor& record = *file.message_type(i);
    for (int j = 0; j < record.field_count(); ++j) {
      names.insert(record.field(j)->options().GetExtension(hashed));
    }
  }
  names.erase("");
  return names;
}

}  // namespace

void PrintHeader(const FileDescriptor& file, Printer& out) {
  out.Print("// Generated from schema/$file$.\n#pragma once\n\n", "file", file.name());
  for (const char* const header : {"cstdint", "optional", "string", "string_view", "vector"}) {
    out.Print("#include <$header$>\n", "header", header);
  }
  out.Print("\n#include \"protocol/OptionalRecord.h\"\n");
  for (int i = 0; i < file.dependency_count(); ++i) {
    const std::string& name = file.dependency(i)->name();
    // A schema file of another package gets no include.
    if (file.dependency(i)->package() != file.package()) continue;
    out.Print("#include \"protocol/$name$.h\"\n", "name", name.substr(0, name.rfind('.')));
  }
  out.Print("\nclass WireReader;\nclass WireWriter;\n");
  // These are declared before the namespace opens, hence globally. With the underlying type given,
  // members can use them without seeing the enumerators.
  for (const std::string& name : HashedEnumerations(file)) {
    out.Print("enum class $name$ : std::int32_t;\n", "name", name);
  }
  out.Print("\nnamespace $package$ {\n\n", "package", file.package());
  for (int i = 0; i < file.message_type_count(); ++i) {
    out.Print("struct $name$;\n", "name", file.message_type(i)->name());
  }
  for (int i = 0; i < file.enum_type_count(); ++i) PrintEnumeration(*file.enum_type(i), out);
  std::set<const Descriptor*> printed;
  for (int i = 0; i < file.message_type_count(); ++i) {
    PrintWithParts(*file.message_type(i), printed, out);
  }
  out.Print("\n}  // namespace $package$\n", "package", file.package());
}
