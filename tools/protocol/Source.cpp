/*
 * Prints the source that goes with the header of one schema file: IsMember for the enumerations,
 * Read and Write for the messages, and instantiations of TypeOf for the packets. Read and Write
 * both ask Field for the form, so a field goes through functions of the same name in WireReader
 * and WireWriter.
 */
#include <string>

#include "Field.h"
#include "Generator.h"
#include "options.pb.h"

using google::protobuf::Descriptor;
using google::protobuf::EnumDescriptor;

namespace {

// The switch works on the number, as a value cast from an integer may be one that the enumeration
// doesn't list.
void PrintIsMember(const EnumDescriptor& enumeration, Printer& out) {
  out.Print("\nbool IsMember($name$ value) {\n  switch (static_cast<std::int32_t>(value)) {\n",
            "name", enumeration.name());
  for (int i = 0; i < enumeration.value_count(); ++i) {
    out.Print("    case $value$:\n", "value", std::to_string(enumeration.value(i)->number()));
  }
  out.Print("      return true;\n    default:\n      return false;\n  }\n}\n");
}

void PrintRead(const Descriptor& record, Printer& out) {
  // The generated loop runs until Next returns null. The low three bits of a tag are the wire
  // type, so tag 18 reaches case 2 with wire type 2; the form still gets the whole tag.
  out.Print(
      "\nvoid $name$::Read(const char* at, WireReader& in) {\n"
      "  std::uint32_t tag;\n"
      "  while ((at = in.Next(at, tag))) {\n"
      "    switch (tag >> 3) {\n",
      "name", record.name());
  for (int i = 0; i < record.field_count(); ++i) {
    const Field field(*record.field(i));
    // With this-> a field named at, in or tag is not hidden by the parameter or local of that
    // name.
    out.Print("      case $number$: at = in.$form$(at, tag, this->$name$); break;\n", "number",
              std::to_string(record.field(i)->number()), "form", field.Form(), "name",
              field.Name());
  }
  out.Print("      default: at = in.Unknown(at, tag, unknownFields);\n    }\n  }\n}\n");
}

void PrintWrite(const Descriptor& record, Printer& out) {
  out.Print("\nchar* $name$::Write(char* at, WireWriter& out) const {\n", "name", record.name());
  for (int i = 0; i < record.field_count(); ++i) {
    const Field field(*record.field(i));
    const std::string condition = field.IsWritten();
    // Fields are written in the order of their declaration, not of their numbers. An empty
    // condition leaves out the if, and the form is then called every time.
    out.Print("  $if$at = out.$form$(at, $tag$, this->$name$);\n", "if",
              condition.empty() ? "" : "if (" + condition + ") ", "form", field.Form(), "tag",
              std::to_string(field.Tag()), "name", field.Name());
  }
  // What Read put aside as unknown goes out again after the known fields.
  out.Print("  return out.Unknown(at, unknownFields);\n}\n");
}

}  // namespace

void PrintSource(const FileDescriptor& file, Printer& out) {
  const std::string name = file.name().substr(0, file.name().rfind('.'));
  out.Print(
      "// Generated from schema/$file$.\n"
      "#include \"protocol/$name$.h\"\n\n"
      "#include \"protocol/TypeOf.h\"\n"
      "#include \"protocol/WireReader.h\"\n"
      "#include \"protocol/WireWriter.h\"\n\n"
      "namespace $package$ {\n",
      "file", file.name(), "name", name, "package", file.package());
  for (int i = 0; i < file.enum_type_count(); ++i) PrintIsMember(*file.enum_type(i), out);
  for (int i = 0; i < file.message_type_count(); ++i) {
    PrintRead(*file.message_type(i), out);
    PrintWrite(*file.message_type(i), out);
  }
  out.Print("\n}  // namespace $package$\n\n", "package", file.package());
  // These stand behind the closed namespace and so need the full type name. The lists in the
  // generated Messages.cpp refer to these instantiations.
  for (int i = 0; i < file.message_type_count(); ++i) {
    const Descriptor& record = *file.message_type(i);
    if (!record.options().GetExtension(packet)) continue;
    out.Print("template const PacketType& TypeOf<$type$>();\n", "type",
              TypeName(record.full_name()));
  }
}
