#pragma once

#include <string>
#include <vector>

#include "definitions/EffectDefinitions.h"
#include "net/NetworkItem.h"

enum class EquipmentSlots : std::int32_t;
namespace Server {
struct HeroEquipment;
}

/// One line of what a piece of equipment does.
struct EquipmentEffect : EffectDefinition {
  int Modifier = 0;  // of this very piece, on top of what its kind does
};

/// A piece of equipment for the hero. The player's own stay the same objects while the server
/// changes them.
class Equipment : public NetworkItem {
 public:
  explicit Equipment(const Server::HeroEquipment& record, bool isNew = false);
  /// One that is only shown: nobody owns it.
  Equipment(Resources type, std::int32_t level, std::int32_t shiny = 0);

  const std::string Id;  // empty for one that is only shown
  Resources Type;
  EquipmentSlots Slot;  // 0 for a kind that is not defined
  std::int32_t Level;
  std::int32_t Shiny = 0;         // the number of its shiny variant; 0 for a plain one
  std::vector<float> StatDeltas;  // for each line of Effects
  bool IsNew = false;             // it came during this session, and the player has not looked yet
  bool IsPlanned = false;         // it is what a plan would make

  void Refresh(const Server::HeroEquipment& record);
  /// Its views show it.
  void MarkAsSeen();
  /// At most four.
  std::vector<EquipmentEffect> Effects() const;
};
