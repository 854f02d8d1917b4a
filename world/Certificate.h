#pragma once

#include <string>

/// A server's certificate, signed by itself, with its private key. Both are PEM texts.
struct Certificate {
  std::string certificate;
  std::string key;

  /// For the names given, in OpenSSL's notation, from now on for so many days. None or less make
  /// one that has run out.
  static Certificate Make(const std::string& names = "DNS:localhost,IP:127.0.0.1", int days = 30);
};
