/*
 * Checks that WriteBody and ReadBody turn records into the Protocol Buffers wire format and back,
 * byte for byte. Expected bodies are given as hex text that Bytes makes raw, while Written and
 * ErrorOf reduce a write or a refused read to a string that can be compared. The tests go from
 * good bodies to unknown fields, damaged bodies, limits on nesting and memory, broken UTF-8 and an
 * enumeration value that must not be sent.
 */
#include "protocol/Body.h"

#include <gmock/gmock.h>

#include <cstdint>
#include <sstream>

#include "protocol/Assets.h"
#include "protocol/Chat.h"
#include "protocol/Equipment.h"
#include "protocol/Heroes.h"
#include "protocol/Player.h"
#include "protocol/ProtocolError.h"
#include "protocol/Session.h"
#include "protocol/Shared.h"

namespace {

// Each group between blanks is read as a hexadecimal int and cut to one char, so "08 FF" gives two
// bytes.
std::string Bytes(const std::string& hex) {
  std::istringstream in(hex);
  std::string bytes;
  for (int byte; in >> std::hex >> byte;) bytes += static_cast<char>(byte);
  return bytes;
}

template <class Record>
std::string Written(const Record& record) {
  ByteBuffer out;
  WriteBody(record, out);
  return std::string(std::string_view(out));
}

/// What is wrong with a body, or nothing.
template <class Record>
std::string ErrorOf(const std::string& body) {
  try {
    ReadBody<Record>(body);
    return "";
  } catch (const ProtocolError& error) {
    return error.what();
  }
}

}  // namespace

// The bytes that the servers expect.
TEST(Body, HasTheBytesOfTheSchema) {
  const auto check = [](const auto& record, const std::string& hex) {
    EXPECT_EQ(Written(record), Bytes(hex)) << hex;
    EXPECT_EQ(ReadBody<std::decay_t<decltype(record)>>(Bytes(hex)), record) << hex;
  };
  // A key is the field number times 8 plus the wire type, so 08 and 10 are fields 1 and 2 as
  // varints. Signed values are zigzag coded here: 3 becomes 6, and -2 becomes 3.
  check(Server::Coord{.x = 3, .y = -2}, "08 06 10 03");
  check(Server::Coord{}, "08 00 10 00");
  check(Server::FloatCoord{.x = 1.5, .y = -2}, "0D 00 00 C0 3F 15 00 00 00 C0");
  check(Server::Color{.r = 255, .b = 128}, "08 FF 01 10 00 18 80 01");
  check(Server::Stat{.type = Stats{-1225125244}}, "08 F7 B5 AF 90 09");
  check(Server::ResourceAmount{.amount = 1LL << 33}, "10 80 80 80 80 20");
  check(Server::Loot{.resourceAmount = Server::ResourceAmount{}}, "0A 00 10 00");
  // Zero has to be written, because a fresh HeroInfo holds another level, and that one is what an
  // empty body stands for.
  check(Server::HeroInfo{.heroLevel = 0}, "08 00");
  check(Server::HeroInfo{}, "");
  check(Server::BundleInfo{.bundlePriority = -1, .isDynamic = true}, "18 01 20 01");
  check(Server::HeroEquipment{.statDeltas = {1.5}}, "10 00 18 00 25 00 00 C0 3F");
  check(Server::AuthResponse{.accountType = Server::AccountType::Guest}, "08 00 18 01");
  check(Server::InitialChatLoginResponse{}, "");
  check(Chat::SendMessage{.roomId = "", .message = ""}, "0A 00 12 00");
  check(Chat::SendPrivateMessage{.playerId = ""}, "0A 00");
  check(Chat::RequestMessages{.beforeTime = INT64_MAX}, "10 FF FF FF FF FF FF FF FF 7F");
  check(Chat::Role{.playerRole = Chat::PlayerRole::SUPERUSER}, "10 E8 07");
  // Without zigzag, -1 is extended to 64 bits and takes ten bytes.
  check(Chat::Room{.unreadMessageCount = -1}, "18 00 58 FF FF FF FF FF FF FF FF FF 01");
  check(Chat::NotifyMessage{.roomId = "a", .message = Chat::Message{.messageId = "m", .time = 5}},
        "0A 01 61 12 05 0A 01 6D 18 05");
}

TEST(Body, KeepsWhatTheSchemaDoesNotKnow) {
  // 98 06 is the key of field 99. Its value 7 is kept, but comes out behind the known field
  // although it came in first.
  EXPECT_EQ(Written(ReadBody<Chat::JoinRoom>(Bytes("98 06 07 0A 01 61"))),
            Bytes("0A 01 61 98 06 07"));
}

TEST(Body, SaysWhatIsWrongAndWhere) {
  // The byte is where the faulty field's key starts, counted from the start of the whole body even
  // inside a nested record: in "22 05 0A 01 61 18 03" the key 18 is byte 5, and 4.3 is the path to
  // it. Field 0 also appears when the key itself cannot be read. The length of nine FF and 01 is
  // 2^64 - 1, which would wrap around if it were added to a position.
  const struct {
    std::string (*error)(const std::string& body);
    std::string body, text;
  } cases[] = {
      {ErrorOf<Server::Coord>, Bytes("08"), "the body ends inside a field at byte 0, field 1"},
      {ErrorOf<Server::Coord>, Bytes("08 02 10 80"),
       "the body ends inside a field at byte 2, field 2"},
      {ErrorOf<Server::Coord>, Bytes("80"), "the body ends inside a field at byte 0, field 0"},
      {ErrorOf<Server::FloatCoord>, Bytes("0D 00 00 00"),
       "the body ends inside a field at byte 0, field 1"},
      {ErrorOf<Server::Coord>, Bytes("1A 02 00"),
       "the body ends inside a field at byte 0, field 3"},
      {ErrorOf<Chat::JoinRoom>, Bytes("0A FF FF FF FF FF FF FF FF FF 01 61"),
       "the body ends inside a field at byte 0, field 1"},
      {ErrorOf<Server::Coord>, Bytes("08 80 80 80 80 80 80 80 80 80 80 01"),
       "a number does not end at byte 0, field 1"},
      {ErrorOf<Server::Coord>, Bytes("0D 00 00 00 00"),
       "a field has the wrong wire type at byte 0, field 1"},
      {ErrorOf<Server::Coord>, Bytes("1B 1C"),
       "a field has the wrong wire type at byte 0, field 3"},
      {ErrorOf<Server::Coord>, Bytes("00 00"),
       "a field has the wrong wire type at byte 0, field 0"},
      {ErrorOf<Server::AuthResponse>, Bytes("18 07"),
       "no member of the enumeration at byte 0, field 3"},
      {ErrorOf<Chat::InitResponse>, Bytes("22 05 0A 01 61 18 03"),
       "no member of the enumeration at byte 5, field 4.3"},
      {ErrorOf<Chat::InitResponse>, Bytes("22 00 22 02 0A 01 61"),
       "the body ends inside a field at byte 4, field 4.1"},
  };
  for (const auto& [error, body, text] : cases) EXPECT_EQ(error(body), text);
}

TEST(Body, EndsTooDeepNesting) {
  const auto nested = [](int depth) {
    Chat::OptionallyLocalisedString text;
    // Each turn wraps the text so far in one more record, so nested(100) has 100 records below the
    // outermost one.
    for (; depth > 0; --depth) text = {.parameters = {text}};
    return Written(text);
  };
  EXPECT_EQ(ErrorOf<Chat::OptionallyLocalisedString>(nested(100)), "");
  EXPECT_THAT(ErrorOf<Chat::OptionallyLocalisedString>(nested(101)),
              testing::StartsWith("records are nested too deeply at byte "));
}

TEST(Body, RefusesToTakeFarMoreMemoryThanItsSize) {
  std::string body;
  // Every two bytes are another empty field 1, so a body of 2 MB would turn into a million
  // elements that each take far more than two bytes.
  for (int i = 0; i < 1'000'000; ++i) body += Bytes("0A 00");
  EXPECT_THROW(ReadBody<Server::UpdatePlayerData>(body), ProtocolError);
}

TEST(Body, GivesOnlyUtf8) {
  for (const char* const text : {"", "a", "Grüße", "勇者", "😀", "abcdefgh勇", "\xF4\x8F\xBF\xBF"}) {
    EXPECT_EQ(ReadBody<Chat::JoinRoom>(Written(Chat::JoinRoom{.roomId = text})).roomId, text);
  }
  // Somebody's cut name must not take the message with it. Half of a surrogate pair is one mistake.
  const std::pair<std::string, std::string> mended[] = {
      {"\x80", "\uFFFD"},
      {"a\xC0\x80", "a\uFFFD\uFFFD"},
      {"\xE0\x9F\xBF", "\uFFFD\uFFFD\uFFFD"},
      {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},
      {"Gr\xC3", "Gr\uFFFD"},
      {"勇\xE5\x8B", "勇\uFFFD\uFFFD"},
      {"abcdefgh\xC3(\xFFü", "abcdefgh\uFFFD(\uFFFDü"},
      {"勇\xED\xA0\xBD!", "勇\uFFFD!"},
  };
  // Bytes of an overlong or too high sequence are replaced one by one: C0 80 gives two marks, and
  // F4 90 80 80, which lies beyond U+10FFFF, gives four.
  for (const auto& [sent, read] : mended) {
    EXPECT_EQ(ReadBody<Chat::JoinRoom>(Written(Chat::JoinRoom{.roomId = sent})).roomId, read);
  }
}

TEST(Body, IsNotWrittenWithAnUnknownMember) {
  // ReadBody refuses 7 too, so a body with it could not be read back.
  EXPECT_THROW(Written(Server::AuthResponse{.accountType = Server::AccountType{7}}), ProtocolError);
}
