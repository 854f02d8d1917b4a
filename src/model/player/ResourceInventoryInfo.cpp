/*
 * Keeps the stock of one resource, its amounts by level and which of them are new. Set compares a
 * server record with what is held and then lets Take overwrite it, so that order matters; Tick
 * later works out CurrentAmount from LastUpdateAmount and lastUpdated_, the base that Take left.
 * The amount getters read levels_, where level 1 has index 0, and fall back on CurrentAmount when
 * the entry has no levels of its own. An entry for one level is a snapshot that holds its whole
 * stock in whole_, so that MarkAsSeen can clear the flag there too.
 */
#include "model/player/ResourceInventoryInfo.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/ResourceClasses.h"
#include "model/heroes/Equipment.h"
#include "model/heroes/EquipmentState.h"
#include "model/player/PlayerState.h"
#include "model/player/ResourceRates.h"
#include "net/ServerTime.h"
#include "protocol/Resources.h"

namespace {

/// How much is produced in an hour; 0 for what doesn't grow by itself.
int HourlyRate(Resources type) {
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[type];
  if (!definition || !definition->tick) return 0;
  return std::max(0, ResourceRates::HourlyResourceRate(*definition));
}

}  // namespace

ResourceInventoryInfo::ResourceInventoryInfo(Resources type, int level)
    : Type(type), Class(ResourceDefinition::ClassOf(type)), Level(level) {
  const Ref<Player>& me = PlayerState::me;
  if (me) CurrentAmount = me->GetResourceCurrentAmountAsDouble(type, level);
}

ResourceInventoryInfo::ResourceInventoryInfo(const Server::ResourceInventoryInfo& record)
    : Type(record.type), Class(ResourceDefinition::ClassOf(record.type)) {
  Take(record);
}

ResourceInventoryInfo::ResourceInventoryInfo(Resources type, int level,
                                             std::string equipmentObjectId)
    : Type(type),
      Class(ResourceClasses::HeroEquippable),
      CurrentAmount(1),
      LastUpdateAmount(1),
      Level(level),
      EquipmentObjectId(std::move(equipmentObjectId)) {}

// whole_ must stay declared after the members that are filled from whole: members are initialised
// in the order of their declaration, and the move may leave the pointer empty.
ResourceInventoryInfo::ResourceInventoryInfo(Ref<ResourceInventoryInfo> whole, int level)
    : Type(whole->Type),
      Class(whole->Class),
      CurrentAmount(whole->GetAmountAtLevel(level)),
      Level(level),
      IsNew(whole->HasNew(level)),
      whole_(std::move(whole)) {}

void ResourceInventoryInfo::Set(const Server::ResourceInventoryInfo& record) {
  const bool grew = record.amount >= 1 && record.amount > CurrentAmount;
  if (record.levels.empty()) {
    IsNew = grew;
  } else if (grew) {
    // Levels not known before count as 0, so 5 in a newly told level is marked as new. Flags left
    // from an earlier record are dropped.
    levels_.resize(std::max(levels_.size(), record.levels.size()));
    levelsNew_.assign(levels_.size(), false);
    for (std::size_t i = 0; i < record.levels.size(); ++i) {
      levelsNew_[i] = levels_[i] < record.levels[i];
    }
  }
  Take(record);
}

void ResourceInventoryInfo::Take(const Server::ResourceInventoryInfo& record) {
  CurrentAmount = LastUpdateAmount = record.amount;
  ++TimesCounted;
  lastUpdated_ = TimeUtils::FromUnixTime(record.lastUpdate);
  // A record without levels leaves the known ones as they are.
  if (!record.levels.empty()) levels_ = record.levels;
}

void ResourceInventoryInfo::Tick() {
  const int rate = HourlyRate(Type);
  if (rate < 1) return;
  // A rate of 1 or more means that HourlyRate found the definition, so it is used here without
  // another check.
  const double limit = GameDefinitions::Resources[Type]->MaxAmount();
  // A stock above the limit stays as it is instead of being cut down to it.
  if (CurrentAmount >= limit) return;
  const double elapsed = (ServerTime::CurrentTime() - lastUpdated_).TotalMilliseconds();
  // At 120 an hour one unit takes 30,000 ms, so 100 seconds give 3. The count starts from the
  // server's record, so repeated ticks don't add up.
  const double produced = std::floor(elapsed / (3'600'000.0 / rate));
  if (produced < 1) return;
  CurrentAmount = std::max(0.0, std::min(LastUpdateAmount + produced, limit));
  ++TimesCounted;
}

DateTime ResourceInventoryInfo::NextWholeResourceTick() const {
  const DateTime now = ServerTime::CurrentTime();
  const int rate = HourlyRate(Type);
  if (rate < 1) return now;
  // At 4 an hour, 0.4 hours have produced 1.6; the missing 0.4 takes another 0.1 hours.
  const double produced = (now - lastUpdated_).TotalHours() * rate;
  return now + TimeSpan::FromHours((std::ceil(produced) - produced) / rate);
}

bool ResourceInventoryInfo::HasLevels() const {
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[Type];
  // An entry for a single level answers no, so its own amount is returned whatever level is asked
  // for.
  return Level == 0 && definition && definition->hasLevels;
}

double ResourceInventoryInfo::GetAmountAtLevel(int level) const {
  if (level < 1 || !HasLevels()) return CurrentAmount;
  return std::size_t(level) <= levels_.size() ? levels_[std::size_t(level) - 1] : 0;
}

double ResourceInventoryInfo::GetAmountAtLevelOrHigher(int level) const {
  if (level < 1 || !HasLevels()) return CurrentAmount;
  if (std::size_t(level) > levels_.size()) return 0;
  // With levels {5, 0, 2}, level 2 or higher gives 2.
  return std::accumulate(levels_.begin() + level - 1, levels_.end(), 0);
}

int ResourceInventoryInfo::MaxDefinedLevel() const {
  return HasLevels() && !levels_.empty() ? int(levels_.size()) + 1 : 0;
}

int ResourceInventoryInfo::MaxAvailableLevel() const {
  // {5, 0, 2, 0} gives 3: the gap at level 2 doesn't end the search, which comes from the top.
  int level = HasLevels() ? int(levels_.size()) : 0;
  while (level > 0 && levels_[std::size_t(level) - 1] < 1) --level;
  return level;
}

std::vector<std::int32_t> ResourceInventoryInfo::GetAmountSplitByLevel(int expandUpToLevel) const {
  if (!HasLevels()) return {};
  std::vector<std::int32_t> split{ToInt(CurrentAmount)};
  split.insert(split.end(), levels_.begin(), levels_.end());
  // With three levels told and 5 asked for, the four values are padded with zeros to six. They are
  // never cut, so a lower number still returns all the levels.
  const std::size_t wanted = std::size_t(std::max(0, expandUpToLevel)) + 1;
  if (!levels_.empty() && split.size() < wanted) split.resize(wanted);
  return split;
}

bool ResourceInventoryInfo::HasNew(int level) const {
  if (level < 1) return IsNew;
  return std::size_t(level) <= levelsNew_.size() && levelsNew_[std::size_t(level) - 1];
}

void ResourceInventoryInfo::MarkAsSeen(int level) {
  IsNew = false;
  const Ref<Equipment> piece = EquipmentObjectId.empty()
                                   ? nullptr
                                   : EquipmentState::Instance->HeroEquipment[EquipmentObjectId];
  if (piece) piece->MarkAsSeen();
  if (level >= 1) {
    // HasNew also checks the range, so a level without a flag isn't written to.
    if (HasNew(level)) levelsNew_[std::size_t(level) - 1] = false;
  } else if (whole_) {
    whole_->MarkAsSeen(Level);
  }
}

int ResourceInventoryInfo::Compare(const ResourceInventoryInfo& a, const ResourceInventoryInfo& b) {
  if (int order = ResourceDefinition::Compare(a.Type, b.Type)) return order;
  if (a.Level != b.Level) return a.Level - b.Level;
  return a.EquipmentObjectId.compare(b.EquipmentObjectId);
}

bool ResourceInventoryInfo::operator==(const ResourceInventoryInfo& other) const {
  return IsSameThing(other) && CurrentAmount == other.CurrentAmount;
}

bool ResourceInventoryInfo::IsSameThing(const ResourceInventoryInfo& other) const {
  return Type == other.Type && Level == other.Level && EquipmentObjectId == other.EquipmentObjectId;
}
