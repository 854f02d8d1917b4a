#pragma once

#include "ui/pages/actions/GuiPageParameterComponent.h"

class Entity;
enum class CardTypes : std::int32_t;
enum class Entities : std::int32_t;

/// On a button in the menu of the city's buildings, for what is done in some of them only. The page
/// that it opens is told in which one; that of a dock, which ark lies there.
///
///   "BuildingErrand": { "buildings": ["Arena"] }, "OpenPage": { "page": "s_menu_arena_main" }
class BuildingErrand : public GuiPageParameterComponent {
 public:
  std::vector<Entities> buildings;
  CardTypes cards{};  ///< for the army's page, which shows such cards then

  /// The button is there as soon as such a building stands.
  void ShowFor(const Entity* building);
  GuiPageParameters PageParameters() const override;
};
