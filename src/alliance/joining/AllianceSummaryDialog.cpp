#include "alliance/joining/AllianceSummaryDialog.h"

#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceState.h"
#include "model/map/BookmarkState.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"

MEMBERS(AllianceSummaryDialog, Alliance, ShowLeaderProfile, BookmarkAlliance)

void AllianceSummaryDialog::OnShow(const GuiPageParameters& parameters) {
  if (const auto* about = parameters.As<AlliancePageParameters>()) Alliance = about->Alliance;
  // One alliance leads to the next, and back to where the player came from.
  DialogSystem::CullPage(GuiPageIdentifier::s_dialog_alliance_summary);
}

void AllianceSummaryDialog::ShowLeaderProfile() {
  if (*Alliance) PlayerState::Instance->ShowPlayerProfile(Alliance->get()->LeaderPlayerId);
}

void AllianceSummaryDialog::BookmarkAlliance() {
  const Ref<AllianceData> alliance = Alliance;
  if (!alliance) return;
  BookmarkState::Instance->PromptAddBookmark(New<BookmarkDataTypeAlliance>(alliance->AllianceId),
                                             alliance->AllianceName);
}
