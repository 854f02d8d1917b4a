/*
 * Sends a synthesis result to the animation page or, if EnableSynthesisAnimation is off, to the
 * retry dialog.
 */
#include "squads/synthesis/dialogs/SynthesisOutcome.h"

#include "enums/GuiPageIdentifier.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/MenuSystem.h"
#include "ui/settings/GraphicsSettingManager.h"

void SynthesisOutcome::Show() const {
  if (GraphicsSettingManager::Instance->EnableSynthesisAnimation) return Play();
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_synthesis_retry, *this});
}

void SynthesisOutcome::Play() const {
  constexpr auto kPage = GuiPageIdentifier::s_menu_synthesis_animation;
  // A result played on the page that is already open replaces it, so going back doesn't lead
  // through earlier results.
  const bool isRetry = MenuSystem::CurrentlyOpenPage() == kPage;
  MenuSystem::MoveToPage({kPage, *this}, {.replaceCurrent = isRetry});
}
