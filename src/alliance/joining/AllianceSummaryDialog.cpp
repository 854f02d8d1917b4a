#include "engine/objects/Bindable.h"
#include "enums/GuiPageIdentifier.h"
#include "model/alliance/AllianceData.h"
#include "model/alliance/AllianceState.h"
#include "model/map/BookmarkState.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"

namespace {

/// What an alliance is like that is not the player's own. What he can do about it is the business
/// of its AllianceView.
class AllianceSummaryDialog : public GuiPageContent {
 public:
  Bindable<Ref<AllianceData>> Alliance;

  void ShowLeaderProfile();
  void BookmarkAlliance();

 protected:
  /// With AlliancePageParameters.
  void OnShow(const GuiPageParameters& parameters) override;
};

}  // namespace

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
