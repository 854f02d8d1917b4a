#pragma once

#include <cstdint>
#include <string>
#include <string_view>

enum class GuiPageIdentifier : std::int32_t;

/// Which of the page systems a page belongs to; the name of its scene says so.
enum class PageType { Menu, Dialog, Overlay };

/// How pages are named. A page's identifier is spelled as its scene, "s_menu_vip", and its value is
/// the id hash of that name.
namespace GuiList {

/// Computed, not looked up: any text yields some value.
GuiPageIdentifier SceneNameToIdentifier(std::string_view sceneName);
/// The scene to load; for a value that is no page, its number.
std::string IdentifierToSceneName(GuiPageIdentifier identifier);
/// Throws std::invalid_argument where the name has no page type.
PageType SceneNameToPageType(std::string_view sceneName);
/// Whether the content has the page, or a bundle that may still have to be downloaded.
bool Exists(GuiPageIdentifier identifier);

}  // namespace GuiList
