/*
 * Hands out a block of random numbers from its end backwards, refills it when none is left, and
 * throws if that fails.
 */
#include "net/websocket/SecureRandom.h"

#include <openssl/rand.h>

#include <stdexcept>

std::uint32_t SecureRandom::Next() {
  if (left_ == 0) {
    auto* bytes = reinterpret_cast<unsigned char*>(drawn_.data());
    if (RAND_bytes(bytes, sizeof drawn_) != 1) throw std::runtime_error("No random numbers");
    left_ = drawn_.size();
  }
  return drawn_[--left_];
}
