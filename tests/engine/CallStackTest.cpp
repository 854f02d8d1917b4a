/*
 * Checks that a call stack names the functions that led to an error or to a question. One route
 * runs through a frame: a component throws in its update, the engine logs it, and the fixture
 * keeps the last line logged. The others ask CallStack directly, for a kept exception or for the
 * current place.
 */
#include "engine/platform/CallStack.h"

#include "engine/objects/Members.h"
#include "engine/values/MissingReference.h"
#include "support/EngineTest.h"

namespace {

struct Fragile : Component {
  // An empty handle throws when it is followed. Without noinline this function could vanish into
  // OnUpdate and have no line of its own in the stack.
  [[gnu::noinline]] void Break() { Handle<Component>()->Destroy(); }
  void OnUpdate() override { Break(); }
};

class CallStackTest : public EngineTest {
 protected:
  CallStackTest() {
    Log::Written += {kNoOwner, [this](const LogLine& line) { last = line; }};
  }
  LogLine last;
};

TEST_F(CallStackTest, AnErrorThatNobodyCaughtTellsWhereItWasThrown) {
  SceneObject::New("vase").Add<Fragile>();
  Frames(1);
  EXPECT_EQ(last.kind, LogLine::Exception);
  std::size_t thrown = last.stack.find("ThrowMissing (MissingReference.cpp:");
  std::size_t broken = last.stack.find("Fragile::Break (CallStackTest.cpp:");
  std::size_t updated = last.stack.find("Fragile::OnUpdate (CallStackTest.cpp:");
  EXPECT_EQ(thrown, 0u) << last.stack;
  EXPECT_LT(thrown, broken) << last.stack;
  EXPECT_LT(broken, updated) << last.stack;
  // npos is the largest value, so the comparison above would also hold if OnUpdate were not found
  // at all.
  EXPECT_NE(updated, std::string::npos);
}

TEST_F(CallStackTest, ErrorsKeepTheirOwnStacks) {
  std::exception_ptr first, second;
  auto throwOne = [](std::exception_ptr& kept) {
    try {
      throw std::runtime_error("one");
    } catch (...) {
      kept = std::current_exception();
    }
  };
  throwOne(first);
  try {
    std::stoi("none");  // thrown by the library
  } catch (...) {
    second = std::current_exception();
  }
  EXPECT_EQ(CallStack::Of(first).find("stoi"), std::string::npos);
  EXPECT_NE(CallStack::Of(second).find("stoi"), std::string::npos) << CallStack::Of(second);
  std::exception_ptr discarded;
  for (int i = 0; i < 40; ++i) throwOne(discarded);
  // Stacks are kept for a limited number of throws: after 40 more, that of the first error is
  // forgotten, although the error itself is still held.
  EXPECT_EQ(CallStack::Of(first), "");
}

[[gnu::noinline]] std::string Ask() {
  std::string stack = CallStack::Here();
  return stack;
}

TEST_F(CallStackTest, BeginsWithTheOneWhoAsks) {
  EXPECT_EQ(Ask().find("(anonymous namespace)::Ask (CallStackTest.cpp:"), 0u) << Ask();
}

}  // namespace
