#pragma once

#include "ui/lists/EnumTypesListView.h"

enum class MonsterTypes : std::int32_t;
enum class Rarities : std::int32_t;

/// A race to filter monsters by; none stands for all of them.
class RaceView : public ItemView<std::optional<MonsterTypes>> {
 public:
  void Refresh() override;
};

/// A rarity to filter cards by; none stands for all of them.
class RarityView : public ItemView<std::optional<Rarities>> {
 public:
  void Refresh() override;
};

// What the player picks them from, in a SortFilterDialog.
class RaceListView : public EnumTypesListView<RaceView> {
 public:
  void ShowAll();
};
class RarityListView : public EnumTypesListView<RarityView> {
 public:
  void ShowAll();
};
