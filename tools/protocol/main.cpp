// A plug-in of protoc that turns the schema into plain structs. schema/options.proto holds what the
// schema may say.
#include <google/protobuf/compiler/code_generator.h>
#include <google/protobuf/compiler/plugin.h>
#include <google/protobuf/io/zero_copy_stream.h>

#include <memory>
#include <string>
#include <vector>

#include "Field.h"
#include "Generator.h"

using google::protobuf::compiler::GeneratorContext;

namespace {

// Gives the first problem found, with the full name of the record or field in front, or an empty
// string if there is none.
std::string FindProblem(const FileDescriptor& file) {
  for (int i = 0; i < file.message_type_count(); ++i) {
    const auto& record = *file.message_type(i);
    // The printers walk just the top-level declarations, so a nested one would be missing from the
    // output. Map fields are turned away here too, since protobuf makes a nested entry type for
    // each.
    if (record.nested_type_count() || record.enum_type_count()) {
      return record.full_name() + ": records and enumerations are declared side by side";
    }
    for (int j = 0; j < record.field_count(); ++j) {
      const std::string problem = Field(*record.field(j)).Problem();
      if (!problem.empty()) return record.field(j)->full_name() + ": " + problem;
    }
  }
  return "";
}

class Generator : public google::protobuf::compiler::CodeGenerator {
  bool Generate(const FileDescriptor* file, const std::string&, GeneratorContext* context,
                std::string* error) const override {
    *error = FindProblem(*file);
    if (!error->empty()) return false;
    // Assets.proto becomes Assets.h and Assets.cpp.
    const std::string name = file->name().substr(0, file->name().rfind('.'));
    Print(*file, PrintHeader, *context, name + ".h");
    Print(*file, PrintSource, *context, name + ".cpp");
    return true;
  }

  // Called once for a run. The two files about the whole schema are printed here; the base class
  // then calls Generate for one file after another and stops at the first error.
  bool GenerateAll(const std::vector<const FileDescriptor*>& files, const std::string& parameter,
                   GeneratorContext* context, std::string* error) const override {
    Print(files, PrintMessages, *context, "Messages.h");
    Print(files, PrintPacketTypes, *context, "Messages.cpp");
    return CodeGenerator::GenerateAll(files, parameter, context, error);
  }

  template <class Source>
  static void Print(const Source& source, void (*print)(const Source&, Printer&),
                    GeneratorContext& context, const std::string& name) {
    const std::unique_ptr<google::protobuf::io::ZeroCopyOutputStream> stream(context.Open(name));
    // Declared after the stream so that it is destroyed first: the Printer hands its unused buffer
    // back to the stream when it goes.
    Printer out(stream.get(), '$');
    print(source, out);
  }
};

}  // namespace

int main(int argc, char* argv[]) {
  const Generator generator;
  return google::protobuf::compiler::PluginMain(argc, argv, &generator);
}
