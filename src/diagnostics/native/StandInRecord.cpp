#include "diagnostics/native/StandInRecord.h"

#include "engine/language/Format.h"
#include "engine/platform/Files.h"
#include "engine/platform/Folders.h"

namespace {

struct Secret {
  std::string_view method;
  std::size_t argument;
};
// Positions count from zero: {"RequestPayment", 2} hides the third argument, the purchase token.
// The class isn't compared, so an entry holds for a method of that name in whichever class, and
// upper and lower case must match.
constexpr Secret kSecrets[] = {
    {"start", 2},           {"initialise", 0},           {"connect", 0},
    {"RequestPayment", 2},  {"IsPurchaseInProgress", 0}, {"PrepareWebViewHeaderField", 1},
    {"EndPurchaseFlow", 0},
};

bool IsSecret(std::string_view method, std::size_t argument) {
  return std::any_of(std::begin(kSecrets), std::end(kSecrets), [&](const Secret& secret) {
    return secret.method == method && secret.argument == argument;
  });
}

struct Describe {
  std::string operator()(std::monostate) const { return "nothing"; }
  std::string operator()(const NativeObject& object) const {
    return object ? object->Call<std::string>("toString") : "nothing";
  }
  template <class Plain>
  std::string operator()(const Plain& value) const {
    return Format("{0}", value);
  }
};

std::filesystem::path File() { return Folders::persistentData / "outside_services.txt"; }

}  // namespace

void StandInRecord::Clear() {
  // With an error code given, a failed removal doesn't throw; the old lines then stay and new ones
  // follow them.
  std::error_code ignored;
  std::filesystem::remove(File(), ignored);
}

void StandInRecord::Add(const std::string& className, const std::string& method,
                        const std::vector<NativeValue>& arguments) {
  std::string list;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    if (i > 0) list += ", ";
    list += IsSecret(method, i) ? "(secret)" : std::visit(Describe(), arguments[i]);
  }
  // Keeps what follows the last dot: "com.a.Event" becomes "Event". Without a dot rfind gives
  // npos, npos + 1 wraps to 0, and the whole name stays.
  Files::Append(File(),
                Format("{0}.{1}({2})\n", className.substr(className.rfind('.') + 1), method, list));
}
