/*
 * Tells whether the player is still where the step began, and switches the tutorial's overlay to
 * match. The constructor records the open pages, subscribes Update to changes of pages, chat and
 * menu, and runs it once; from then on each event compares the open pages with that record through
 * IsBack.
 */
#include "tutorial/guide/GuidedHideable.h"

#include <algorithm>

#include "chat/window/ChatWindow.h"
#include "enums/GuiPageIdentifier.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/FTUEManager.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/OverlaySystem.h"
#include "views/interstitials/InterstitialManager.h"
#include "views/menu/MainMenuBar.h"

namespace {

std::vector<GuiPageIdentifier> OpenPages() {
  std::vector<GuiPageIdentifier> pages = OverlaySystem::OpenPages();
  pages.push_back(MenuSystem::CurrentlyOpenPage());
  pages.push_back(DialogSystem::CurrentlyOpenPage());
  // A system without an open page reports None, which would otherwise count as a page missing from
  // place_.
  std::erase(pages, GuiPageIdentifier::None);
  return pages;
}

}  // namespace

Wait GuidedHideable::WaitForLoadingComplete() {
  return Until([] { return !GuiPageLoader::IsLoading(); });
}

GuidedHideable::GuidedHideable(FTUEGuidedPhase& phase) : phase_(phase) {
  place_ = OpenPages();
  // The current interstitial doesn't belong to the place, so the player counts as away until it is
  // closed.
  std::erase(place_, InterstitialManager::Instance->CurrentDialog());

  MenuSystem::OnPageChanged += {this, &GuidedHideable::Update};
  DialogSystem::OnPagesUpdated += {this, &GuidedHideable::Update};
  OverlaySystem::OnOverlayChanged += {this, &GuidedHideable::Update};
  OverlaySystem::OnOverlayHidden += {this, &GuidedHideable::Update};
  ChatWindow::OnExpandingChatOpened += {this, &GuidedHideable::Update};
  MainMenuBar::MoreMenuVisible.Changed += {this, &GuidedHideable::Update};
  Update();
}

void GuidedHideable::Update() {
  const bool isBack = IsBack();
  phase_.SetFree(!isBack);
  FTUEManager::Instance->SetUIOverlay(isBack, phase_.AllowUIPassthrough);
}

bool GuidedHideable::IsBack() const {
  // Fewer pages than at first are fine: if A and B were open, A alone is back, but A with C is
  // not. No open page counts as back, too.
  return !ChatWindow::ExpandingChatOpen && !*MainMenuBar::MoreMenuVisible &&
         std::ranges::all_of(OpenPages(), [&](GuiPageIdentifier page) {
           return std::ranges::find(place_, page) != place_.end();
         });
}
