#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/values/Global.h"

enum class Reachability { None, Carrier, Local };

/// What is known of the machine. Read once from it; tests and settings may say otherwise.
struct DeviceFacts {
  std::string model;            // "ThinkPad X1"
  std::string operatingSystem;  // "Linux 6.1 / ..."
  std::string name;             // of the machine in its network
  std::string kind = "Desktop";
  std::string language = "en";  // two letters; "zh-Hant" is Chinese in traditional signs
  std::string country = "US";   // two letters
  int memoryMegabytes = 0;
  int cores = 1;
  int shaderLevel = 45;
  std::string graphicsVersion;
  std::vector<std::string> textureFormats;
  bool hasGyroscope = false;
  std::optional<Reachability> network;  // looked up each time unless it is set
};

class Device {
 public:
  static Global<DeviceFacts> facts;

  /// The same for every run on this device; made at the first.
  static std::string UniqueId();
  /// Whether a network can be reached at this moment, and how.
  static Reachability Network();
  static std::int64_t FreeBytes(const std::string& folder);
  static std::int64_t MemoryInUse();
  /// What the program has taken of it for its objects, and how much of that it uses.
  static std::int64_t HeapReserved();
  static std::int64_t HeapInUse();
};
