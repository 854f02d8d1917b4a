// Reading and writing messages, beside Google's classes for the same schema.
#include <benchmark/benchmark.h>
#include <google/protobuf/message.h>
#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <random>

#include "Definitions.pb.h"
#include "Map.pb.h"
#include "Squads.pb.h"
#include "definitions/GameDefinitions.h"
#include "engine/objects/SceneObject.h"
#include "net/GameServer4X.h"
#include "protocol/Body.h"
#include "protocol/Definitions.h"
#include "protocol/Map.h"
#include "protocol/Squads.h"

using namespace google::protobuf;

namespace {

// Fills a message with values of usual sizes, every list with as many elements as `list` says, and
// three in four of the optional fields.
void Fill(Message& message, std::mt19937& chance, int list) {
  const Reflection& reflection = *message.GetReflection();
  const Descriptor& record = *message.GetDescriptor();
  for (int i = 0; i < record.field_count(); ++i) {
    const FieldDescriptor& field = *record.field(i);
    // Takes the setter and the adder as pointers to members of Reflection and calls the one that
    // suits the field.
    const auto put = [&](auto set, auto add, auto value) {
      field.is_repeated() ? (reflection.*add)(&message, &field, value)
                          : (reflection.*set)(&message, &field, value);
    };
    // An optional field is left out if its index is 3, 7, 11 and so on; a required one is always
    // set, as a message without it would be incomplete.
    const int count = field.is_repeated() ? list : field.is_required() || i % 4 != 3;
    for (int j = 0; j < count; ++j) {
      switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32: {
          // Fields of type sint32 get values from the whole range of 32 bits, which mostly take
          // five bytes. The others stay below 1,000 and take one or two.
          const bool isHash = field.type() == FieldDescriptor::TYPE_SINT32;
          const auto value = static_cast<std::int32_t>(isHash ? chance() : chance() % 1000);
          put(&Reflection::SetInt32, &Reflection::AddInt32, value);
          break;
        }
        case FieldDescriptor::CPPTYPE_INT64:
          // Large enough to take six bytes as a varint.
          put(&Reflection::SetInt64, &Reflection::AddInt64, 1'700'000'000'000 + chance());
          break;
        case FieldDescriptor::CPPTYPE_BOOL:
          put(&Reflection::SetBool, &Reflection::AddBool, true);
          break;
        case FieldDescriptor::CPPTYPE_FLOAT:
          // Eighths up to 124.875, which a float holds exactly.
          put(&Reflection::SetFloat, &Reflection::AddFloat, chance() % 1000 / 8.0f);
          break;
        case FieldDescriptor::CPPTYPE_STRING:
          put(&Reflection::SetString, &Reflection::AddString, std::string(chance() % 37, 'a'));
          break;
        case FieldDescriptor::CPPTYPE_MESSAGE:
          // A field of the record's own type stays unset, or this would call itself without end.
          // The break leaves the switch, not the loop.
          if (field.message_type() == &record) break;
          // Lists inside a nested message get two elements, whatever `list` is, so that the size
          // doesn't multiply with the depth.
          Fill(field.is_repeated() ? *reflection.AddMessage(&message, &field)
                                   : *reflection.MutableMessage(&message, &field),
               chance, 2);
          break;
        default:
          break;
      }
    }
  }
}

template <class Theirs>
std::string MakeBody(int list) {
  Theirs message;
  // The fixed seed gives the same body in each run, which keeps results comparable.
  std::mt19937 chance{1};
  Fill(message, chance, list);
  return message.SerializeAsString();
}

const std::string& Definitions() {
  // Made at the first call and kept, so that later calls cost next to nothing and the reference
  // stays valid.
  static const std::string body = MakeBody<Google::UpdateGameDefinitions>(700);
  return body;
}

const std::string& MapAnswer() {
  static const std::string body = [] {
    Google::RegionResponse message;
    std::mt19937 chance{1};
    Fill(message, chance, 1);
    // Nested lists would get just two elements, so 255 more tiles are added here, each filled by
    // itself.
    for (int i = 1; i < 256; ++i) Fill(*message.mutable_mapregion()->add_fulltiles(), chance, 1);
    return message.SerializeAsString();
  }();
  return body;
}

const std::string& Push() {
  static const std::string body = MakeBody<Google::SquadMovements>(1);
  return body;
}

long StatusKb(const std::string& name) {
  std::ifstream status("/proc/self/status");
  for (std::string line; std::getline(status, line);) {
    // Skips the name and its colon; stol then passes over the blanks and stops at the unit. A name
    // that isn't found gives 0.
    if (line.starts_with(name)) return std::stol(line.substr(name.size() + 1));
  }
  return 0;
}

// The most memory that one run takes, measured in a process of its own.
template <class Run>
double PeakMb(Run run) {
  int ends[2];
  if (pipe(ends) != 0) return 0;
  if (fork() == 0) {
    // Hands free memory back to the system first. Otherwise the run could use what the parent's
    // heap had left over, and it wouldn't show.
    malloc_trim(0);
    // Writing 5 resets the peak, VmHWM, to what is resident now. The stream is a temporary, so it
    // is flushed and closed before the next line reads.
    std::ofstream("/proc/self/clear_refs") << 5;
    const long before = StatusKb("VmRSS");
    run();
    const long used = StatusKb("VmHWM") - before;
    // Leaves without the destructors and exit handlers that the child has copied from its parent.
    _exit(write(ends[1], &used, sizeof used) != sizeof used);
  }
  long used = 0;
  // Waits for the child's number; if it doesn't come whole, the result is 0.
  if (read(ends[0], &used, sizeof used) != sizeof used) used = 0;
  wait(nullptr);
  close(ends[0]), close(ends[1]);
  return used / 1024.0;
}

/// Large bodies also say how much memory it takes to read them and, for `Write`, to write them
/// again.
template <class Run, class Whole>
void Measure(benchmark::State& state, const std::string& body, Run run, Whole whole) {
  // Measured ahead of the loop, with `whole` instead of `run`. Memory is counted in pages, so
  // small bodies would show little.
  if (body.size() > 1'000'000) state.counters["peakMB"] = PeakMb(whole);
  for (auto _ : state) run();
  state.SetBytesProcessed(state.iterations() * body.size());
}

template <class Ours>
void Read(benchmark::State& state, const std::string& (*body)()) {
  // Reading builds everything it needs, so the same function serves for the time and for the
  // memory.
  const auto run = [&] { benchmark::DoNotOptimize(ReadBody<Ours>(body())); };
  Measure(state, body(), run, run);
}

template <class Theirs>
void ReadGoogle(benchmark::State& state, const std::string& (*body)()) {
  const auto run = [&] {
    Theirs message;
    benchmark::DoNotOptimize(message.ParseFromString(body()));
  };
  Measure(state, body(), run, run);
}

template <class Ours>
void Write(benchmark::State& state, const std::string& (*body)()) {
  const auto write = [](const Ours& message) {
    // A new buffer each time, so that its growth is part of the cost, as it is with the string
    // that Google's class returns.
    ByteBuffer out;
    WriteBody(message, out);
    benchmark::DoNotOptimize(out.data());
  };
  const Ours message = ReadBody<Ours>(body());
  // The time is that of writing a message read beforehand. For the memory it is read again,
  // because the first one is there before the measurement starts and wouldn't count.
  Measure(
      state, body(), [&] { write(message); }, [&] { write(ReadBody<Ours>(body())); });
}

template <class Theirs>
void WriteGoogle(benchmark::State& state, const std::string& (*body)()) {
  const auto read = [&](Theirs& message) { message.ParseFromString(body()); };
  const auto write = [](const Theirs& message) {
    benchmark::DoNotOptimize(message.SerializeAsString());
  };
  Theirs message;
  read(message);
  Measure(
      state, body(), [&] { write(message); },
      [&] {
        Theirs another;
        read(another);
        write(another);
      });
}

template <class Ours, class Theirs>
void Compare(const std::string& name, const std::string& (*body)()) {
  // Both sides read the same bytes, which Google's class has written. The results stand in pairs,
  // such as ReadPushGoogle and ReadPush.
  benchmark::RegisterBenchmark(("Read" + name + "Google").c_str(), ReadGoogle<Theirs>, body);
  benchmark::RegisterBenchmark(("Read" + name).c_str(), Read<Ours>, body);
  benchmark::RegisterBenchmark(("Write" + name + "Google").c_str(), WriteGoogle<Theirs>, body);
  benchmark::RegisterBenchmark(("Write" + name).c_str(), Write<Ours>, body);
}

/// Filling the store takes no longer than reading the message did.
void FillDefinitions(benchmark::State& state) {
  // The library may call this function several times to find the number of iterations, but the
  // store is made once.
  if (!GameDefinitions::Instance) SceneObject::New("definitions").Add<GameDefinitions>();
  auto message = ReadBody<Server::UpdateGameDefinitions>(Definitions());
  message.hash.clear();  // so that it isn't written to the disk
  // Raises the event directly, so that neither the socket nor the reading is timed.
  for (auto _ : state) GameServer4X::_onUpdateGameDefinitions(message);
  state.SetBytesProcessed(state.iterations() * Definitions().size());
}

}  // namespace

int main(int argc, char** argv) {
  // Passes the functions and not the bodies, so that a body isn't made until a benchmark that uses
  // it runs.
  Compare<Server::UpdateGameDefinitions, Google::UpdateGameDefinitions>("Definitions", Definitions);
  Compare<Server::RegionResponse, Google::RegionResponse>("MapAnswer", MapAnswer);
  Compare<Server::SquadMovements, Google::SquadMovements>("Push", Push);
  benchmark::RegisterBenchmark("FillDefinitions", FillDefinitions);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
