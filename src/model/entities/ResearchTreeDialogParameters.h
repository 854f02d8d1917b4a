/*
 * Carries the category to the research tree dialog, comparing equal when the category matches.
 */
#pragma once

#include <cstdint>

enum class ResearchCategories : std::int32_t;

/// For s_dialog_research_tree.
struct ResearchTreeDialogParameters {
  ResearchCategories Category{};
  bool operator==(const ResearchTreeDialogParameters&) const = default;
};
