#pragma once

#include <cstdint>
#include <string>

enum class CardTypes : std::int32_t;

/// For the army page, s_menu_card_inventory_page.
struct SquadConstructionPageParameters {
  ::CardTypes CardType{};
  std::string SquadId;
  bool operator==(const SquadConstructionPageParameters&) const = default;
};
