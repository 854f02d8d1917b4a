/*
 * Compares our reading and writing of every packet type with Google's library, using random
 * messages. Filler builds messages from the schema's descriptors, Google's library serializes
 * them, and the resulting body goes both through our read and write and through Google's parser.
 * Settle then removes from Google's message what our writer leaves out, so that both results must
 * be equal byte for byte. Filler also remembers which records it has filled, and the end of the
 * test uses that to prove that none was passed over.
 */
#include <gmock/gmock.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/text_format.h>
#include <google/protobuf/unknown_field_set.h>

#include <bit>
#include <random>
#include <set>

#include "Schema.h"
#include "protocol/ByteBuffer.h"
#include "protocol/Messages.h"

using namespace google::protobuf;

namespace {

// Fills messages with chance and edge values.
class Filler {
 public:
  void Fill(Message& message, int depth = 0) {
    const Descriptor& record = *message.GetDescriptor();
    seen.insert(record.full_name());
    for (int i = 0; i < record.field_count(); ++i) {
      const FieldDescriptor& field = *record.field(i);
      if (field.is_required()) {
        // Required fields are set without a roll, because Google's parser refuses a message that
        // lacks one.
        Set(message, field, depth);
      } else {
        // Roll(most + 1) includes zero, so an optional field is set or left out, and a list gets 0
        // to 3 elements.
        const int most = field.is_repeated() ? 3 : 1;
        for (int count = Roll(most + 1); count > 0; --count) Set(message, field, depth);
      }
    }
    if (Roll(4) == 0) AddUnknown(*message.GetReflection()->MutableUnknownFields(&message));
  }

  // Gives 0 to sides - 1; sides must be positive. The remainder is taken while the number is still
  // unsigned, so the result is never negative.
  int Roll(int sides) { return static_cast<int>(chance_() % sides); }

  std::set<std::string> seen;

 private:
  void Set(Message& message, const FieldDescriptor& field, int depth) {
    const Reflection& reflection = *message.GetReflection();
    // Takes the setter and the adder of one type as member pointers, since reflection has a
    // separate pair for each type and refuses a setter on a list.
    const auto put = [&](auto set, auto add, auto value) {
      field.is_repeated() ? (reflection.*add)(&message, &field, value)
                          : (reflection.*set)(&message, &field, value);
    };
    switch (field.cpp_type()) {
      case FieldDescriptor::CPPTYPE_INT32:
        // The cast keeps the low 32 bits, so INT64_MAX arrives as -1 and INT64_MIN as 0.
        return put(&Reflection::SetInt32, &Reflection::AddInt32, static_cast<int32_t>(Number()));
      case FieldDescriptor::CPPTYPE_INT64:
        return put(&Reflection::SetInt64, &Reflection::AddInt64, Number());
      case FieldDescriptor::CPPTYPE_BOOL:
        return put(&Reflection::SetBool, &Reflection::AddBool, Roll(2) == 1);
      case FieldDescriptor::CPPTYPE_FLOAT:
        return put(&Reflection::SetFloat, &Reflection::AddFloat, Float());
      case FieldDescriptor::CPPTYPE_ENUM: {
        const EnumDescriptor& members = *field.enum_type();
        return put(&Reflection::SetEnum, &Reflection::AddEnum,
                   members.value(Roll(members.value_count())));
      }
      case FieldDescriptor::CPPTYPE_STRING:
        return put(&Reflection::SetString, &Reflection::AddString, Text());
      default:
        // Records can hold themselves, as Chat::OptionallyLocalisedString does, so without this
        // limit the filling might not end.
        if (depth == kDeepest) return;
        Fill(field.is_repeated() ? *reflection.AddMessage(&message, &field)
                                 : *reflection.MutableMessage(&message, &field),
             depth + 1);
    }
  }

  std::int64_t Number() {
    constexpr std::int64_t kEdges[] = {
        0, 1, -1, 127, 128, 300, 1 << 21, INT32_MAX, INT32_MIN, -1225125244, INT64_MAX, INT64_MIN};
    // Two rolls out of three pick an edge value, the third takes any 64 bits.
    return Roll(3) ? kEdges[Roll(std::size(kEdges))] : static_cast<std::int64_t>(chance_());
  }
  float Float() {
    constexpr float kEdges[] = {0, -0.0f, 1.5f, -2, 1e-42f, INFINITY, NAN};
    // Any bit pattern may come out, so NaNs and denormal numbers must survive as well.
    return Roll(2) ? kEdges[Roll(std::size(kEdges))]
                   : std::bit_cast<float>(static_cast<std::uint32_t>(chance_()));
  }
  std::string Text() {
    // The zero byte needs the count, because a plain literal would end before it. Up to 299
    // letters make the length prefix grow from one byte to two at 128.
    const std::string kTexts[] = {"", "a", "Grüße, 勇者 😀", std::string(1, '\0'),
                                  std::string(Roll(300), 'x')};
    return kTexts[Roll(std::size(kTexts))];
  }

  void AddUnknown(UnknownFieldSet& fields) {
    const int number = 1000 + Roll(100000);
    switch (Roll(4)) {
      case 0:
        return fields.AddVarint(number, chance_());
      case 1:
        return fields.AddFixed32(number, 7);
      case 2:
        return fields.AddFixed64(number, 7);
      default:
        return fields.AddLengthDelimited(number, Text());
    }
  }

  static constexpr int kDeepest = 4;
  // The fixed seed gives the same messages in each run, so a failure can be repeated.
  std::mt19937_64 chance_{20};
};

bool IsDefault(const Message& message, const FieldDescriptor& field, const Message& fresh) {
  // Without a declared default, a set field differs from an absent one and has to stay, even when
  // it is empty.
  if (!field.has_default_value()) return false;
  std::string value, initial;
  // Comparing printed text serves all types at once. Negative zero prints as "-0" and counts as
  // the default too, while a string prints with quotes and so cannot be mistaken for it.
  TextFormat::PrintFieldValueToString(message, &field, -1, &value);
  TextFormat::PrintFieldValueToString(fresh, &field, -1, &initial);
  return value == initial || value == "-0";
}

// Drops the optional fields that only repeat their default, which are never written.
void Settle(Message& message) {
  const Reflection& reflection = *message.GetReflection();
  const std::unique_ptr<Message> fresh(message.New());
  std::vector<const FieldDescriptor*> fields;
  // The fields are collected before the loop, because ClearField changes what is set.
  reflection.ListFields(message, &fields);
  for (const FieldDescriptor* const field : fields) {
    if (field->is_repeated()) {
      // message_type is null for a list of plain values, which ends the loop at once; such lists
      // stay whole even where elements equal a default.
      for (int i = 0; field->message_type() && i < reflection.FieldSize(message, field); ++i) {
        Settle(*reflection.MutableRepeatedMessage(&message, field, i));
      }
    } else if (field->message_type()) {
      // A nested record stays present even if nothing is left in it, since present and absent
      // differ.
      Settle(*reflection.MutableMessage(&message, field));
    } else if (field->is_optional() && IsDefault(message, *field, *fresh)) {
      reflection.ClearField(&message, field);
    }
  }
}

}  // namespace

// Bodies that Google's library writes come out of our structs as it would write them itself. A body
// of several messages merges them, one of the other schema has packed lists.
TEST(Compatibility, EveryMessageIsReadAndWrittenLikeByGoogle) {
  const Schema schema, packing(true);
  // Declared after the schemas and so destroyed before them, because its prototypes point into
  // their pools.
  DynamicMessageFactory factory;
  Filler filler;
  const auto check = [&](const PacketType& type, const std::string& package) {
    const std::string name = package + "." + std::string(type.name);
    SCOPED_TRACE(name);
    const Message& plain = *factory.GetPrototype(schema.pool.FindMessageTypeByName(name));
    const Message& packed = *factory.GetPrototype(packing.pool.FindMessageTypeByName(name));
    for (int round = 0; round < 20; ++round) {
      std::string body;
      // Counting down to zero inclusive gives one to three parts.
      for (int parts = filler.Roll(3); parts >= 0; --parts) {
        const std::unique_ptr<Message> part((filler.Roll(2) ? plain : packed).New());
        filler.Fill(*part);
        // Joined bodies are one valid body: the last plain value wins, lists are appended and
        // nested records are merged. Our reader has to do the same, with packed and unpacked lists
        // mixed.
        body += part->SerializeAsString();
      }
      const std::unique_ptr<Message> expected(plain.New());
      ASSERT_TRUE(expected->ParseFromString(body));
      Settle(*expected);
      ByteBuffer written;
      type.write(type.read(body).get(), written);
      ASSERT_EQ(std::string_view(written), expected->SerializeAsString());
    }
  };
  for (const auto type : Server::packets) check(type(), "Server");
  for (const auto type : Chat::packets) check(type(), "Chat");
  std::set<std::string> missed{"Server.Skill"};  // which no message holds
  for (const std::string package : {"Server", "Chat"}) {
    // A record that no packet reached is added by name, so the failure below tells which one went
    // untested.
    for (const Descriptor* const record : schema.Records(package)) {
      if (!filler.seen.contains(record->full_name())) missed.insert(record->full_name());
    }
  }
  EXPECT_THAT(missed, testing::ElementsAre("Server.Skill"));
}
