/*
 * Guards the schema against accidental edits by counting. FormOf names the way each field is
 * declared, and the test tallies these names over all records of the Server package and compares
 * them with fixed numbers, along with the counts of records, enumerations, packets and received
 * messages. For Chat only records and enumerations are counted. Whoever changes the schema on
 * purpose has to adjust the numbers here.
 */
#include "Schema.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <map>

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;

// How a field is declared, as schema/options.proto lists it: the type, and when it is written.
static std::string FormOf(const FieldDescriptor& field) {
  const std::string type = field.message_type() ? "record" : field.type_name();
  // The order matters: a list has neither a required label nor a default, so it must be named
  // before those are asked about.
  if (field.is_repeated()) return "list of " + type;
  if (field.is_required()) return type;
  if (!field.has_default_value()) return type + " or absent";
  // default_value_int32 may be called on 32-bit integers only, so the type is checked first. A
  // default of -1 gives "int32 not -1", while 0 gives "int32 not empty", as do defaults of the
  // other types after their own name.
  const int number = field.type() == FieldDescriptor::TYPE_INT32 ? field.default_value_int32() : 0;
  return number ? type + " not " + std::to_string(number) : type + " not empty";
}

// The servers count on every field. A difference here is a field lost, added or changed.
TEST(Schema, HasEveryRecordAndField) {
  const Schema schema;
  std::map<std::string, int> forms;
  int packets = 0, received = 0;
  for (const Descriptor* const record : schema.Records("Server")) {
    // The bool adds 1 for each record that has the option.
    packets += HasOption(*record, kPacket);
    received += HasOption(*record, kReceived);
    for (int i = 0; i < record->field_count(); ++i) ++forms[FormOf(*record->field(i))];
  }
  EXPECT_EQ(schema.Records("Server").size(), 522);
  EXPECT_EQ(schema.Enumerations("Server").size(), 3);
  EXPECT_EQ(packets, 318);
  EXPECT_EQ(received, 120);
  // Changing a field from int32 to sint32 moves one from one count to another and fails, although
  // the sum stays the same. A form that is not listed fails as well.
  EXPECT_THAT(forms, testing::ContainerEq(std::map<std::string, int>{
                         {"int32", 161},
                         {"int32 not empty", 146},
                         {"int32 not -1", 3},
                         {"int32 not 1", 1},
                         {"sint32", 228},
                         {"sint32 not empty", 171},
                         {"int64", 36},
                         {"int64 not empty", 78},
                         {"bool", 49},
                         {"bool not empty", 155},
                         {"float", 8},
                         {"float not empty", 28},
                         {"string or absent", 235},
                         {"string not empty", 110},
                         {"record or absent", 149},
                         {"enum", 2},
                         {"list of int32", 24},
                         {"list of sint32", 27},
                         {"list of float", 5},
                         {"list of string", 30},
                         {"list of record", 349},
                     }));
  EXPECT_EQ(schema.Records("Chat").size(), 46);
  EXPECT_EQ(schema.Enumerations("Chat").size(), 6);
}
