#pragma once

#include <string>

/// Keeps secrets on the device: files hold them encrypted, under a key that lies on this device
/// only, in a file that nobody but the player may read.
class ProtectedText {
 public:
  /// In signs that any file can hold. Empty where there is no way to protect it.
  static std::string Protect(const std::string& secret);
  /// A text that was never protected is the secret itself. Empty for one that belongs to another
  /// device, or was changed.
  static std::string Unprotect(const std::string& stored);
};
