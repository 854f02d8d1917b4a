#pragma once

#include <cstdint>

#include "ui/pages/GuiPageParameters.h"

enum class GuiPageIdentifier : std::int32_t;

/// A wish to see a page: `MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_vip})`.
struct GuiPageData {
  GuiPageIdentifier identifier{};
  GuiPageParameters parameters{};

  /// For the page systems: what comes back has the number of its opening. 0 for wishes.
  int opening = 0;

  friend bool operator==(const GuiPageData& a, const GuiPageData& b) {
    return a.identifier == b.identifier && a.parameters == b.parameters;
  }
};
