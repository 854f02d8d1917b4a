#pragma once

#include <string>
#include <vector>

#include "engine/language/DateTime.h"
#include "engine/values/Ref.h"

enum class ResourceClasses : std::int32_t;
enum class Resources : std::int32_t;
namespace Server {
struct ResourceInventoryInfo;
}

/// The stock of one resource or item: as the server told it, and grown since where the resource is
/// produced. Lists also show one level of it, or one piece of equipment, as such an entry.
class ResourceInventoryInfo {
 public:
  /// What the local player has of it at that level, level 0 being everything.
  ResourceInventoryInfo(Resources type, int level);
  explicit ResourceInventoryInfo(const Server::ResourceInventoryInfo& record);
  /// One piece of equipment.
  ResourceInventoryInfo(Resources type, int level, std::string equipmentObjectId);
  /// One level of a whole stock, as it is now.
  ResourceInventoryInfo(Ref<ResourceInventoryInfo> whole, int level);

  Resources Type;
  ResourceClasses Class{};  // 0 for a resource that is not defined
  double CurrentAmount = 0;
  double LastUpdateAmount = 0;  // as the server told it
  int TimesCounted = 0;         // CurrentAmount anew, without what the client had taken off it
  std::int32_t Level = 0;       // 0 for a whole stock
  std::string EquipmentObjectId;
  bool IsNew = false;  // there is more than when the player last looked

  void Set(const Server::ResourceInventoryInfo& record);
  /// Works out what has been produced by now.
  void Tick();
  /// By the server's clock; now where nothing is produced.
  DateTime NextWholeResourceTick() const;

  bool HasLevels() const;
  /// A level below 1 is the whole stock.
  double GetAmountAtLevel(int level) const;
  double GetAmountAtLevelOrHigher(int level) const;
  /// One above the highest level that the server told of; 0 without levels.
  int MaxDefinedLevel() const;
  /// 0 where there is nothing.
  int MaxAvailableLevel() const;
  /// The whole stock, then that of each level, with zeros up to that one.
  std::vector<std::int32_t> GetAmountSplitByLevel(int expandUpToLevel) const;

  bool HasNew(int level) const;
  void MarkAsSeen(int level);

  /// The order of inventories.
  static int Compare(const ResourceInventoryInfo& a, const ResourceInventoryInfo& b);
  bool operator==(const ResourceInventoryInfo& other) const;
  bool IsSameThing(const ResourceInventoryInfo& other) const;

 private:
  /// The first record of a stock marks nothing as new.
  void Take(const Server::ResourceInventoryInfo& record);

  std::vector<bool> levelsNew_;       // from level 1
  std::vector<std::int32_t> levels_;  // from level 1
  DateTime lastUpdated_;
  Ref<ResourceInventoryInfo> whole_;  // of which this is one level
};
