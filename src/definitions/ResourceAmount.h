#pragma once

#include <cstdint>
#include <vector>

enum class Resources : std::int32_t;
namespace Server {
struct ResourceAmount;
}

/// So much of one resource: a cost, a reward, a stock.
struct ResourceAmount {
  Resources Type{};
  std::int32_t Amount = 0;
  std::int32_t Level = 0;       // of items that exist in levels; 0: no particular one
  std::int32_t Importance = 0;  // comes first where amounts are sorted

  ResourceAmount() = default;
  ResourceAmount(Resources type, std::int32_t amount, std::int32_t level = 0,
                 std::int32_t importance = 0)
      : Type(type), Amount(amount), Level(level), Importance(importance) {}
  /// Keeps the low 32 bits of the server's amount.
  explicit(false) ResourceAmount(const Server::ResourceAmount& record, std::int32_t importance = 0);
  static ResourceAmount Gold(std::int32_t amount);

  /// Ascending by importance, place of the resource, level and amount.
  static int Compare(const ResourceAmount& a, const ResourceAmount& b);

  friend bool operator==(const ResourceAmount&, const ResourceAmount&) = default;
  bool IsSameThing(const ResourceAmount& other) const {
    return Type == other.Type && Level == other.Level;
  }
};

// What is calculated with an amount has no particular level and importance.
inline ResourceAmount operator+(const ResourceAmount& a, std::int32_t more) {
  return {a.Type, a.Amount + more};
}
inline ResourceAmount operator-(const ResourceAmount& a, std::int32_t less) {
  return {a.Type, a.Amount - less};
}
inline ResourceAmount operator*(const ResourceAmount& a, std::int32_t times) {
  return {a.Type, a.Amount * times};
}
/// Rounded down.
ResourceAmount operator*(const ResourceAmount& a, float times);

/// Pairs the resources of a definition with the amounts at the same places; 0 where there are none.
std::vector<ResourceAmount> PairAmounts(const std::vector<Resources>& types,
                                        const std::vector<std::int32_t>& amounts);
