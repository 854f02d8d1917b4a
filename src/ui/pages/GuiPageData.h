#pragma once

#include <cstdint>

#include "ui/pages/GuiPageParameters.h"

enum class GuiPageIdentifier : std::int32_t;

/// A wish to see a page: `MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_vip})`.
struct GuiPageData {
  GuiPageIdentifier identifier{};
  GuiPageParameters parameters{};

  bool operator==(const GuiPageData&) const = default;
};
