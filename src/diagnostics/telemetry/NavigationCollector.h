#pragma once

#include <cstdint>
#include <optional>

#include "diagnostics/telemetry/TelemetryParams.h"
#include "engine/values/Callback.h"

enum class GuiPageIdentifier : std::int32_t;

enum class PageCategory { None, City, Map, Store, Alliance, Reports, Units, VIP, Crafting };

/// Follows the player through the pages, and tells in an event "ui_navigation" of each page that
/// was left: how long it was open and how smoothly it ran, what was pressed there and what came
/// before.
class NavigationCollector {
 public:
  struct Page {
    GuiPageIdentifier id{};
    PageCategory category{};
    /// Adds what the page has to tell of itself.
    Callback<void(VNPlugin::TelemetryParams&)> GatherPageMetrics;
  };

  /// The page systems call this when another page is in front: the menu system, or the dialog
  /// system, for which no page means that the menu page shows again.
  static void OnPageEntered(std::optional<Page> page, bool fromDialogSystem);

  static void OnPressedButton(const std::string& name, const std::string& path);
  /// Shows among the presses.
  static void OnDisconnected() { OnPressedButton("DISCONNECTED", {}); }

  /// The seconds of the last frame, once a frame.
  static void SetFPS(float frameTime);
};
