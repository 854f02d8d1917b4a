/*
 * Notes the stack of a C++ error when it is thrown and turns stacks into text. OnThrow stands in
 * for __cxa_throw: it has Remember put the error's address and stack into a ring of 32 places,
 * then hands over to the runtime. CallStack::Of later finds the error there by its address, while
 * CallStack::Here takes the stack on the spot. Both end in Describe, which names an address
 * through libbacktrace or, failing that, by module and offset. One mutex guards the ring.
 */
#include "engine/platform/CallStack.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <unwind.h>

#include <array>
#include <cstring>
#include <mutex>
#include <string>
#include <vector>

#if __has_include(<backtrace.h>)  // comes with GCC
#include <backtrace.h>
#endif

#include "engine/language/Format.h"

namespace {

/// The addresses from which the functions on the stack go on.
struct Addresses {
  std::array<std::uintptr_t, 48> list;
  std::size_t count = 0;

  static _Unwind_Reason_Code Add(_Unwind_Context* context, void* self) {
    auto& [list, count] = *static_cast<Addresses*>(self);
    std::uintptr_t address = _Unwind_GetIP(context);
    // The walk goes from the inside out, so a stack deeper than 48 loses its outermost callers.
    if (address == 0 || count == list.size()) return _URC_END_OF_STACK;
    list[count++] = address;
    return _URC_NO_REASON;
  }
  // Always inlined, so that it adds no entry of its own. The counts that Here and Of skip rely on
  // this.
  [[gnu::always_inline]] void Take() {
    count = 0;
    _Unwind_Backtrace(&Add, this);
  }
};

/// What was thrown last, on any thread. The errors themselves have no room for a stack.
struct Thrown {
  const void* error = nullptr;
  Addresses from;
};
std::mutex mutex;
std::array<Thrown, 32> thrown;
std::size_t next = 0;

// Kept out of line because Of skips exactly two entries, this function and OnThrow.
[[gnu::noinline]] void Remember(const void* error) {
  std::lock_guard lock(mutex);
  Thrown& place = thrown[next++ % thrown.size()];
  place.error = error;
  place.from.Take();
}

/// "Type::Function" of a symbol that also tells its result and arguments.
std::string FunctionName(const std::string& symbol) {
  int status = 0;
  char* readable = abi::__cxa_demangle(symbol.c_str(), nullptr, nullptr, &status);
  if (!readable) return symbol;
  std::string name = readable;
  std::free(readable);
  // Cuts from the last closing bracket back to its partner: "A::B(void (*)(int)) const" becomes
  // "A::B".
  std::size_t end = name.rfind(')');
  if (end == name.npos) return name;
  int open = 0;
  for (std::size_t at = end + 1; at-- > 0;) {
    open += name[at] == ')' ? 1 : name[at] == '(' ? -1 : 0;
    if (open == 0) return name.substr(0, at);
  }
  return name;
}

struct Place {
  std::string function;
  std::string line;  // " (File.cpp:12)"
};

/// The function at an address, after those that the compiler put into it in place of their calls.
std::vector<Place> Find(std::uintptr_t address) {
  std::vector<Place> places;
#ifdef BACKTRACE_H
  static constexpr auto kIgnore = [](void*, const char*, int) {};
  static backtrace_state* state = backtrace_create_state(nullptr, true, kIgnore, nullptr);
  auto add = [](void* places, std::uintptr_t, const char* file, int line, const char* function) {
    const char* folder = file ? std::strrchr(file, '/') : nullptr;
    static_cast<std::vector<Place>*>(places)->push_back(
        {function ? function : "?",
         file ? Format(" ({0}:{1})", folder ? folder + 1 : file, line) : ""});
    return 0;
  };
  backtrace_pcinfo(state, address, add, kIgnore, &places);
  // Without debug information the symbol table may still know the name, which then needs a place
  // to go.
  if (places.empty()) places.emplace_back();
  auto name = [](void* place, std::uintptr_t, const char* symbol, std::uintptr_t, std::uintptr_t) {
    if (symbol) static_cast<Place*>(place)->function = symbol;
  };
  // The last place is the function that really holds the address, and the symbol is its name.
  backtrace_syminfo(state, address, name, kIgnore, &places.back());
#endif
  return places;
}

std::string Describe(std::uintptr_t address) {
  std::string lines;
  for (const Place& place : Find(address)) {
    if (!place.function.empty()) lines += FunctionName(place.function) + place.line + "\n";
  }
  if (!lines.empty()) return lines;
  Dl_info module{};
  if (!dladdr(reinterpret_cast<void*>(address), &module)) return {};
  return Format("{0} +0x{1:X}\n", module.dli_fname, address - std::uintptr_t(module.dli_fbase));
}

std::string Describe(const Addresses& addresses, std::size_t skipped) {
  std::string text;
  for (std::size_t i = skipped; i < addresses.count; ++i) {
    text += Describe(addresses.list[i] - 1);  // within the instruction that called
  }
  return text;
}

}  // namespace

std::string CallStack::Here() {
  Addresses addresses;
  addresses.Take();
  return Describe(addresses, 1);
}

std::string CallStack::Of(const std::exception_ptr& error) {
  // In GCC's runtime an exception_ptr is one pointer to the thrown object, the same that OnThrow
  // receives. It is only compared here.
  const void* object = nullptr;
  static_assert(sizeof error == sizeof object);
  std::memcpy(&object, &error, sizeof object);
  Addresses addresses;
  {
    std::lock_guard lock(mutex);
    // Newest first, as a later error may get the address of one that is gone. At next = 0 the
    // subtraction wraps round, and the remainder is 31, the last place.
    for (std::size_t i = 1; i <= thrown.size() && addresses.count == 0; ++i) {
      const Thrown& one = thrown[(next - i) % thrown.size()];
      if (one.error == object) addresses = one.from;
    }
  }
  return Describe(addresses, 2);
}

/// Takes the place of the C++ runtime's own function, which every `throw` calls.
extern "C" void OnThrow(void* error, void* type, void (*destroy)(void*)) __asm__("__cxa_throw");
void OnThrow(void* error, void* type, void (*destroy)(void*)) {
  static const auto goOn = reinterpret_cast<decltype(&OnThrow)>(dlsym(RTLD_NEXT, "__cxa_throw"));
  // Comes first, since goOn doesn't return.
  Remember(error);
  goOn(error, type, destroy);
}
