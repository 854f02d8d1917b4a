/*
 * Finds the page on the script's own object or above it; there must be one.
 */
#include "ui/pages/GuiPageContent.h"

#include "engine/objects/SceneObject.h"
#include "ui/pages/GuiPage.h"

GuiPage& GuiPageContent::ParentPage() const { return *Object().GetInParents<GuiPage>(); }
