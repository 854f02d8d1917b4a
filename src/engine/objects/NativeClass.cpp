#include "engine/objects/NativeClass.h"

#include <map>
#include <mutex>

#include "engine/objects/Members.h"
#include "engine/objects/Scenes.h"
#include "engine/platform/Log.h"

Global<NativeObject> NativeBridge::activity;

namespace {

using StandIns = std::map<std::string, NativeBridge::StandIn>;
Global<StandIns> standIns;

struct Message {
  std::string object, operation, text;
};
std::mutex mutex;
// Built at first use, so it exists even for code that asks during static initialization.
std::vector<Message>& Messages() {
  static std::vector<Message> messages;
  return messages;
}
const bool kResets = (globals::Register([] {
                        std::lock_guard lock(mutex);
                        Messages().clear();
                      }),
                      true);

void Deliver(const Message& message) {
  bool found = false;
  Scenes::VisitAll(SceneObject::Inactive::Skipped, [&](SceneObject& object) {
    if (object.name != message.object || object.Destroyed()) return false;
    // Counts by index and reads the size anew each round, because an operation may add components,
    // which would invalidate iterators.
    for (std::size_t i = 0; i < object.Components().size(); ++i) {
      Component& component = *object.Components()[i];
      FoundMember operation = ClassInfo::Find(typeid(component), message.operation);
      if (component.Destroyed() || !operation || !operation.member->call) continue;
      found = true;
      // The cast to void* yields the start of the whole component, whatever its place among the
      // base classes.
      operation.Call(dynamic_cast<void*>(&component), message.text);
    }
    return true;
  });
  if (!found) Log::Warning("Nobody hears " + message.operation + " for " + message.object);
}

}  // namespace

NativeValue NativeClass::CallUntyped(const std::string& method,
                                     std::vector<NativeValue> arguments) const {
  auto standIn = standIns.find(name_);
  if (standIn == standIns.end()) throw NativeError("This device has no " + name_);
  return standIn->second(method, arguments);
}

NativeObject NativeBridge::MakeObject(StandIn standIn) {
  struct Object : NativeMethods {
    explicit Object(StandIn standIn) : standIn(std::move(standIn)) {}
    NativeValue CallUntyped(const std::string& method,
                            std::vector<NativeValue> arguments) const override {
      return standIn(method, arguments);
    }
    StandIn standIn;
  };
  return std::make_shared<Object>(std::move(standIn));
}

void NativeBridge::Provide(const std::string& className, StandIn standIn) {
  standIns[className] = std::move(standIn);
}

void NativeBridge::Send(std::string object, std::string operation, std::string text) {
  std::lock_guard lock(mutex);
  Messages().push_back({std::move(object), std::move(operation), std::move(text)});
}

void NativeBridge::DeliverMessages() {
  // The queue is swapped out under the lock and worked off after its release. An operation may
  // itself call Send, which would otherwise lock the same mutex twice; what it sends waits for the
  // next delivery.
  std::vector<Message> messages;
  {
    std::lock_guard lock(mutex);
    messages.swap(Messages());
  }
  for (const Message& message : messages) {
    Guarded([&] { return message.object + ", " + message.operation; }, [&] { Deliver(message); });
  }
}
