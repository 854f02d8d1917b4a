#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

/// Numbers that nobody can foresee, drawn from the system's source a block at a time.
class SecureRandom {
 public:
  std::uint32_t Next();

 private:
  std::array<std::uint32_t, 64> drawn_;
  std::size_t left_ = 0;
};
