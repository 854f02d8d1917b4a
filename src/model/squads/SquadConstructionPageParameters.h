#pragma once

#include <cstdint>
#include <string>

enum class CardTypes : std::int32_t;

/// For the army page, s_menu_card_inventory_page.
struct SquadConstructionPageParameters {
  ::CardTypes CardType{};
  std::string SquadId;        // to begin with this one
  std::string DefaultBaseId;  // the entity id of the base to begin with
  bool operator==(const SquadConstructionPageParameters&) const = default;
};
