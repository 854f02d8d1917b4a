/*
 * Gathers what the system tells about the machine. ReadFacts fills Device::facts once, while the
 * program's statics are set up, from uname, sysfs, the LANG variable and sysconf. The methods of
 * Device ask the system afresh at each call, except that UniqueId goes to the preferences first
 * and Network to a value set in the facts.
 */
#include "engine/platform/Device.h"

#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <sys/socket.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <random>
#include <thread>

#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/values/EnumInfo.h"

ENUM_MEMBERS(Reachability, None, Carrier, Local)

namespace {

std::string FirstLine(const char* file) {
  std::string text = Files::Read(file).value_or("");
  return text.substr(0, text.find('\n'));
}

/// From "pt_BR.UTF-8" and the like.
void ReadLocale(DeviceFacts& facts) {
  const char* variable = std::getenv("LANG");
  std::string_view locale = variable ? variable : "";
  // Too short, or the plain "C" locale: the defaults "en" and "US" stay.
  if (locale.size() < 2 || locale[0] == 'C') return;
  facts.language = locale.substr(0, 2);
  if (locale.size() >= 5 && locale[2] == '_') facts.country = locale.substr(3, 2);
  // These places write Chinese in traditional signs, so "zh_TW" gives "zh-Hant".
  bool traditional = facts.country == "TW" || facts.country == "HK" || facts.country == "MO";
  if (facts.language == "zh" && traditional) facts.language = "zh-Hant";
}

DeviceFacts ReadFacts() {
  DeviceFacts facts;
  utsname system{};
  uname(&system);
  facts.operatingSystem =
      std::string(system.sysname) + " " + system.release + " / " + system.machine;
  facts.name = system.nodename;
  facts.model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
  if (facts.model.empty()) facts.model = system.machine;
  ReadLocale(facts);
  // Widened before multiplying, as the bytes may exceed an int: 4194304 pages of 4096 bytes,
  // shifted by 20, are 16384 MB.
  facts.memoryMegabytes =
      int((std::int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGE_SIZE)) >> 20);
  facts.cores = int(std::max(1u, std::thread::hardware_concurrency()));
  return facts;
}

constexpr const char* kUniqueId = "DeviceUniqueId";

}  // namespace

Global<DeviceFacts> Device::facts(ReadFacts());

std::string Device::UniqueId() {
  if (auto known = Preferences::Get(kUniqueId)) return *known;
  std::random_device random;
  std::string id;
  for (int i = 0; i < 32; ++i) id += "0123456789abcdef"[random() & 15];
  // Saved at once, so that a program that dies soon after still finds this id at its next run.
  Preferences::Set(kUniqueId, id);
  Preferences::Save();
  return id;
}

Reachability Device::Network() {
  if (facts.network) return *facts.network;
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return Reachability::None;
  Reachability found = Reachability::None;
  for (ifaddrs* one = first; one; one = one->ifa_next) {
    // The loopback device leads nowhere, and one without an address neither.
    int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
    bool leadsAway = !(one->ifa_flags & IFF_LOOPBACK) && (family == AF_INET || family == AF_INET6);
    bool isConnected = (one->ifa_flags & IFF_UP) && (one->ifa_flags & IFF_RUNNING);
    // The flags don't tell what kind of network it is, so whatever is connected counts as Local.
    if (leadsAway && isConnected) found = Reachability::Local;
  }
  freeifaddrs(first);
  return found;
}

std::int64_t Device::FreeBytes(const std::string& folder) {
  std::error_code error;
  auto space = std::filesystem::space(folder, error);
  return error ? 0 : std::int64_t(space.available);
}

std::int64_t Device::MemoryInUse() {
  // The second number is the resident pages: "5000 1200" gives 1200. The fallback has a space too,
  // so that `find` succeeds.
  std::string text = Files::Read("/proc/self/statm").value_or("0 0");
  std::size_t space = text.find(' ');
  return std::strtoll(text.c_str() + space, nullptr, 10) * sysconf(_SC_PAGE_SIZE);
}

std::int64_t Device::HeapReserved() {
  struct mallinfo2 heap = mallinfo2();
  return std::int64_t(heap.arena + heap.hblkhd);
}

std::int64_t Device::HeapInUse() {
  struct mallinfo2 heap = mallinfo2();
  // hblkhd holds the large blocks that malloc maps one by one outside its arena; they count as
  // fully used.
  return std::int64_t(heap.uordblks + heap.hblkhd);
}
