/*
 * Converts between a page's scene name, identifier and type, and keeps no state. The identifier is
 * a hash of the name, which can't be reversed, so the way back uses the enum's names.
 */
#include "ui/pages/GuiList.h"

#include <stdexcept>

#include "assets/BundleRegistry.h"
#include "engine/content/ContentBytes.h"
#include "engine/language/CRCUtils.h"
#include "engine/values/EnumInfo.h"
#include "enums/GuiPageIdentifier.h"

ENUM_MEMBERS(PageType, Menu, Dialog, Overlay)

GuiPageIdentifier GuiList::SceneNameToIdentifier(std::string_view sceneName) {
  return GuiPageIdentifier(static_cast<std::int32_t>(CRCUtils::Generate(sceneName)));
}

std::string GuiList::IdentifierToSceneName(GuiPageIdentifier identifier) {
  return EnumName(identifier);
}

PageType GuiList::SceneNameToPageType(std::string_view sceneName) {
  // The mark may stand anywhere in the name and the first match wins: "s_menu_vip" is a Menu.
  if (sceneName.find("s_menu_") != sceneName.npos) return PageType::Menu;
  if (sceneName.find("s_dialog_") != sceneName.npos) return PageType::Dialog;
  if (sceneName.find("s_overlay_") != sceneName.npos) return PageType::Overlay;
  throw std::invalid_argument("Invalid page type for " + std::string(sceneName));
}

bool GuiList::Exists(GuiPageIdentifier identifier) {
  // Bundles are asked by number, other content by path, as "scenes/s_menu_vip.json".
  return BundleRegistry::AssetExists(std::int32_t(identifier)) ||
         ContentBytes::Find("scenes/" + IdentifierToSceneName(identifier) + ".json");
}
