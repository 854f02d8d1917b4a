/*
 * Gathers skill effects, one record at a time, by slot and level for GetEffects to look up.
 */
#include "definitions/SkillDefinitions.h"

void SkillLevelEffectDefinition::Add(Server::SkillLevelEffectDefinition record) {
  ByLevel& levels = Slots[record.slot];
  // Records of one slot and level add up: the list is copied, extended and set back.
  std::vector<EffectDefinition> lines = levels[record.level];
  lines.emplace_back(Definition(std::move(record)).Labels,
                     ResourceAmount(record.type, record.amount));
  levels.Set(record.level, std::move(lines));
}

const std::vector<EffectDefinition>* SkillLevelEffectDefinition::GetEffects(int slot,
                                                                            int level) const {
  const ByLevel* levels = Slots.Find(slot);
  return levels ? levels->Find(level) : nullptr;
}
