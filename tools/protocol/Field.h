#pragma once

#include <google/protobuf/descriptor.h>

#include <string>

// What the generated code says about one field of the schema. `schema/options.proto` lists the
// forms that a field can have.
class Field {
 public:
  explicit Field(const google::protobuf::FieldDescriptor& field);

  // What is wrong with the declaration, or nothing.
  std::string Problem() const;

  std::string Name() const;       // of the member
  std::string Type() const;       // of the member
  std::string Initial() const;    // what stands behind the member's name
  std::string Form() const;       // the functions of WireReader and WireWriter that fit it
  std::string IsWritten() const;  // the condition, empty where the form decides by itself
  std::uint32_t Tag() const;      // number and wire type

 private:
  std::string ElementType() const;
  std::string Default() const;

  const google::protobuf::FieldDescriptor& field_;
  const std::string hashed_;
};

// The name as the schema has it, or with a _ behind it where C++ needs the word for itself.
std::string MemberName(const std::string& name);
// The full name of a record or enumeration in C++.
std::string TypeName(const std::string& fullName);
