#pragma once

#include <google/protobuf/descriptor.h>

#include <string>
#include <vector>

// The schema files as Google's library reads them.
class Schema {
 public:
  explicit Schema(bool packLists = false);

  // The records of a package, and its enumerations.
  std::vector<const google::protobuf::Descriptor*> Records(const std::string& package) const;
  std::vector<const google::protobuf::EnumDescriptor*> Enumerations(
      const std::string& package) const;

  google::protobuf::DescriptorPool pool;

 private:
  std::vector<const google::protobuf::FileDescriptor*> files_;
};

// Whether an option of schema/options.proto is set on a record.
bool HasOption(const google::protobuf::Descriptor& record, int number);
inline constexpr int kPacket = 50001, kReceived = 50002;
