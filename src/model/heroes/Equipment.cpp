/*
 * Holds one piece of equipment, built from a server record or from a bare type and level. Refresh
 * copies later records into the same object, and Effects works out the visible lines from the
 * type's definition and the piece's own deltas.
 */
#include "model/heroes/Equipment.h"

#include <utility>

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/ResourceDefinitions.h"
#include "engine/language/Numbers.h"
#include "protocol/Equipment.h"

namespace {

constexpr std::size_t kLines = 4;

EquipmentSlots SlotOf(Resources type) {
  const Ref<HeroEquipmentDefinition> definition = GameDefinitions::HeroEquipment[type];
  return definition ? definition->slot : EquipmentSlots();
}

}  // namespace

Equipment::Equipment(const Server::HeroEquipment& record, bool isNew)
    : Id(record.equipmentId.value_or("")), IsNew(isNew) {
  // Type, Slot and Level get their first values here.
  Refresh(record);
}

Equipment::Equipment(Resources type, std::int32_t level, std::int32_t shiny)
    : Type(type), Slot(SlotOf(type)), Level(level), Shiny(shiny) {}

void Equipment::Refresh(const Server::HeroEquipment& record) {
  Type = record.type;
  // The record's slot is not asked for; it follows from the type, which must therefore be set
  // first.
  Slot = SlotOf(Type);
  Level = record.level;
  Shiny = record.shiny;
  StatDeltas = record.statDeltas;
}

void Equipment::MarkAsSeen() {
  // Only the first call on a new piece marks a change; later ones do nothing.
  if (std::exchange(IsNew, false)) NetworkBusy.MarkChanged();
}

std::vector<EquipmentEffect> Equipment::Effects() const {
  std::vector<EquipmentEffect> lines;
  const Ref<ResourceDefinition> definition = GameDefinitions::Resources[Type];
  if (!definition) return lines;
  for (const EffectDefinition& effect : definition->Buffs) {
    // A level or variant of 0 in the definition fits every piece.
    const bool isOfAnotherLevel = effect.level != 0 && effect.level != Level;
    const bool isOfAnotherVariant = effect.marked != 0 && effect.marked != Shiny;
    if (isOfAnotherLevel || isOfAnotherVariant || effect.hiddenOnClient) continue;
    // Skipped effects use up no delta: if the first of three is hidden, the second takes
    // StatDeltas[0] and the third StatDeltas[1].
    const std::size_t line = lines.size();
    if (line == kLines) break;
    lines.push_back({effect, line < StatDeltas.size() ? FloorToInt(StatDeltas[line]) : 0});
  }
  return lines;
}
