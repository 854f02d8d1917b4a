/*
 * Translates JSON files into the binary bodies of protobuf messages. The schema is loaded when the
 * program runs, from the descriptors that protoc has written. ResolveNames first walks the JSON
 * beside its descriptor and replaces names by numbers, then protobuf's own JSON converter does the
 * rest. A folder beside the file adds more bodies, joined byte by byte.
 */
#include "world/MessageFile.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/util/json_util.h>
#include <google/protobuf/util/type_resolver_util.h>

#include <fstream>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/content/ContentValue.h"
#include "engine/language/CRCUtils.h"
#include "engine/values/EnumInfo.h"

namespace {

namespace protobuf = google::protobuf;
using Json = nlohmann::json;

constexpr int kHashed = 50001;  // the option of schema/options.proto
const std::string kUrl = "schema";

/// The schema as protoc has read it.
class Schema {
 public:
  // The resolver works on the pool, so pool must stay declared before it. BuildFile needs the
  // imports of a file built already: the order within the set counts.
  Schema() : resolver(protobuf::util::NewTypeResolverForDescriptorPool(kUrl, &pool)) {
    protobuf::FileDescriptorSet files;
    std::ifstream in(SCHEMA, std::ios::binary);
    if (!files.ParseFromIstream(&in)) throw std::runtime_error("Can't read " SCHEMA);
    for (auto& file : *files.mutable_file()) {
      // Must come before BuildFile, since descriptors in a pool can't be changed any more.
      AllowOmissions(file);
      pool.BuildFile(file);
    }
  }

  /// A required field is one that is always written; what a file leaves out is 0.
  static void AllowOmissions(protobuf::FileDescriptorProto& file) {
    for (auto& record : *file.mutable_message_type()) {
      for (auto& field : *record.mutable_field()) {
        if (field.label() == field.LABEL_REQUIRED) field.set_label(field.LABEL_OPTIONAL);
      }
    }
  }

  protobuf::DescriptorPool pool;
  const std::unique_ptr<protobuf::util::TypeResolver> resolver;
};

/// The hashed enumeration whose members the field holds; empty for any other field.
std::string HashedEnumeration(const protobuf::FieldDescriptor& field) {
  // The program has no compiled code for this option, so protobuf keeps it among the unknown
  // fields, where its number finds it.
  const protobuf::UnknownFieldSet& options = field.options().unknown_fields();
  for (int i = 0; i < options.field_count(); ++i) {
    if (options.field(i).number() == kHashed) return options.field(i).length_delimited();
  }
  return "";
}

// "#Forest" gives the hash of "Forest" whatever the field is. Without the sign, a name in an
// enumeration's field must be one of its members, and any other field takes the hash of the whole
// name.
std::int64_t NumberFor(const std::string& name, const protobuf::FieldDescriptor& field) {
  if (name.starts_with('#')) return CRCUtils::GenerateInt(name.substr(1));
  std::string enumeration = HashedEnumeration(field);
  if (enumeration.empty()) return CRCUtils::GenerateInt(name);
  const EnumInfo* info = EnumInfo::ByName(enumeration);
  const EnumInfo::Member* member = info ? info->Find(name) : nullptr;
  if (!member) throw ContentError(field.name() + ": " + enumeration + " has no member " + name);
  return member->value;
}

/// Puts numbers in the place of the names that only this game's schema knows.
void ResolveNames(Json& record, const protobuf::Descriptor& type, int player) {
  if (!record.is_object()) throw ContentError("expected { } for " + type.name());
  for (auto& [name, value] : record.items()) {
    const protobuf::FieldDescriptor* field = type.FindFieldByName(name);
    if (!field) throw ContentError(type.name() + " has no field " + name);
    const bool isNumber = field->cpp_type() == protobuf::FieldDescriptor::CPPTYPE_INT32;
    auto resolve = [&](Json& item) {
      if (field->message_type()) ResolveNames(item, *field->message_type(), player);
      // Any text in an int32 field counts as a name, even "12": numbers have to stand there
      // without quotes.
      if (isNumber && item.is_string()) item = NumberFor(item.get<std::string>(), *field);
      // For player 3, "1" becomes "1.3". The number 1 is not equal to the text and stays, as does
      // what a field called value holds.
      if (player > 1 && item == "1" && name != "value") item = "1." + std::to_string(player);
    };
    if (value.is_array()) {
      for (Json& item : value) resolve(item);
    } else {
      resolve(value);
    }
  }
}

std::string ReadOneFile(const std::filesystem::path& file, const std::string& type, int player) {
  // Loaded by the first call. This is outside the try, so an error in the schema isn't blamed on
  // the content file.
  static const Schema schema;
  const std::string name = std::string(type).replace(type.find("::"), 2, ".");
  std::string body;
  try {
    std::ifstream in(file);
    // A file that can't be opened reads as empty: the parser throws, and the error below names the
    // file.
    Json record = Json::parse(in, nullptr, true, /*ignore_comments=*/true);
    ResolveNames(record, *schema.pool.FindMessageTypeByName(name), player);
    const auto status = protobuf::util::JsonToBinaryString(schema.resolver.get(), kUrl + "/" + name,
                                                           record.dump(), &body);
    if (!status.ok()) throw ContentError(status.ToString());
  } catch (const std::exception& error) {
    throw ContentError(file.string() + ": " + error.what());
  }
  return body;
}

}  // namespace

std::string detail::ReadMessageFile(const std::filesystem::path& file, const std::string& type,
                                    int player) {
  std::string body = ReadOneFile(file, type, player);
  const std::filesystem::path folder = std::filesystem::path(file).replace_extension();
  if (!std::filesystem::is_directory(folder)) return body;
  // The order of a directory's entries is not specified; the set sorts them by path, so lists come
  // out the same on each run.
  std::set<std::filesystem::path> parts;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) parts.insert(entry.path());
  // Protobuf reads joined bodies as one message: repeated fields go on, and a later single value
  // replaces an earlier one.
  for (const std::filesystem::path& part : parts) body += ReadOneFile(part, type, player);
  return body;
}
