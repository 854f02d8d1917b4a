/*
 * Closes open dialog pages, then moves to the army page with these parameters, replacing it where
 * it is already open.
 */
#include "model/cards/SynthesisParameters.h"

#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"

void SynthesisParameters::Show() const {
  constexpr auto kPage = GuiPageIdentifier::s_menu_card_inventory_page;
  DialogSystem::CloseAllPages();
  MenuSystem::MoveToPage({kPage, *this},
                         {.replaceCurrent = MenuSystem::CurrentlyOpenPage() == kPage});
}
