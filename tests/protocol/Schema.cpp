/*
 * Loads the schema folder into a descriptor pool that tests can query by package. An importer
 * parses the files into a pool of its own, and the constructor copies each file from there into
 * the Schema's pool, which allows its lists to be declared packed on the way. Records and
 * Enumerations then walk the copied files, and HasOption reads a record's custom options.
 */
#include "Schema.h"
#include "support/ContentFolder.h"

#include <google/protobuf/compiler/importer.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/unknown_field_set.h>

#include <filesystem>
#include <functional>
#include <stdexcept>

using namespace google::protobuf;

namespace {

void PackLists(FileDescriptorProto& file) {
  for (DescriptorProto& record : *file.mutable_message_type()) {
    for (FieldDescriptorProto& field : *record.mutable_field()) {
      // Only numbers, booleans and enumerations can be packed; the pool would refuse the option on
      // strings and records.
      const bool isNumber = field.type() != FieldDescriptorProto::TYPE_STRING &&
                            field.type() != FieldDescriptorProto::TYPE_MESSAGE;
      if (isNumber && field.label() == FieldDescriptorProto::LABEL_REPEATED) {
        field.mutable_options()->set_packed(true);
      }
    }
  }
}

}  // namespace

Schema::Schema(bool packLists) {
  const std::string folder = ContentFolder() / "../schema";
  compiler::DiskSourceTree tree;
  tree.MapPath("", folder);
  // The second mapping of the same root is searched only if the schema folder lacks a file, which
  // finds the imports that are installed with the library.
  tree.MapPath("", "/usr/include");
  compiler::Importer importer(&tree, nullptr);
  const std::function<const FileDescriptor*(const FileDescriptor&)> build =
      [&](const FileDescriptor& file) {
        // Several files may import the same one, and a name is to be built only once per pool.
        if (const FileDescriptor* const built = pool.FindFileByName(file.name())) return built;
        // BuildFile needs the imports in the pool first, so they are built depth first.
        for (int i = 0; i < file.dependency_count(); ++i) build(*file.dependency(i));
        FileDescriptorProto proto;
        file.CopyTo(&proto);
        if (packLists) PackLists(proto);
        return pool.BuildFile(proto);
      };
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (!entry.is_regular_file()) continue;
    // The importer knows files by their path below the mapped root, hence the bare file name.
    const FileDescriptor* const file = importer.Import(entry.path().filename());
    if (!file) throw std::runtime_error("cannot read " + entry.path().string());
    // Only files of the folder itself are listed; imports from elsewhere are just in the pool. The
    // pointers belong to pool and live as long as it does.
    files_.push_back(build(*file));
  }
}

std::vector<const Descriptor*> Schema::Records(const std::string& package) const {
  std::vector<const Descriptor*> records;
  for (const FileDescriptor* const file : files_) {
    for (int i = 0; file->package() == package && i < file->message_type_count(); ++i) {
      records.push_back(file->message_type(i));
    }
  }
  return records;
}

std::vector<const EnumDescriptor*> Schema::Enumerations(const std::string& package) const {
  std::vector<const EnumDescriptor*> enumerations;
  for (const FileDescriptor* const file : files_) {
    for (int i = 0; file->package() == package && i < file->enum_type_count(); ++i) {
      enumerations.push_back(file->enum_type(i));
    }
  }
  return enumerations;
}

bool HasOption(const Descriptor& record, int number) {
  // The library's generated options class has no member for our own options, so they are found
  // among its unknown fields by number.
  const UnknownFieldSet& options = record.options().unknown_fields();
  for (int i = 0; i < options.field_count(); ++i) {
    if (options.field(i).number() == number) return options.field(i).varint();
  }
  return false;
}
