/*
 * Lets a player without an alliance browse the recommended ones or search by name, and may put the
 * advert on top. Both kinds of query go through the ServerContent, which is given a function that
 * sends the request and passes on the answer handler. OnShow resets the search and the tab, while
 * OnReturn repeats the last query or leaves for the overview if the player has joined meanwhile.
 */
#include "definitions/GameDefinitions.h"
#include "engine/objects/Bindable.h"
#include "engine/widgets/InputField.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/Stats.h"
#include "model/alliance/AllianceState.h"
#include "model/player/PlayerState.h"
#include "model/player/ValidationUtils.h"
#include "net/GameServer4X.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/MenuSystem.h"
#include "ui/pages/TypePageParameters.h"
#include "ui/widgets/ServerContent.h"
#include "ui/widgets/SubPages.h"

namespace {

/// Where a player without an alliance finds one.
class AllianceMenuInfo : public GuiPageContent {
 public:
  enum class AllianceSubPages { Alliances, Requests };

  Handle<InputField> searchInput;
  Handle<SubPages> tabs;  ///< in the order of AllianceSubPages
  Handle<ServerContent> content;

  Bindable<bool> SearchReady;

  void SearchAlliances();

 protected:
  void OnEnable() override;
  /// BooleanPageParameters tell whether the advert led here.
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;

 private:
  void OnSearchValueChanged(const std::string& text);
  void OnTabChanged();
  void RefreshTopAlliances();
  void ShowAllianceAdvertIfRequired();

  bool cameFromInterstitial_ = false;
  // Counted in this object and not reset by OnShow, so it adds up over repeated visits.
  int numberOfTimesAdvertShown_ = 0;
};

}  // namespace

MEMBERS(AllianceMenuInfo, searchInput, tabs, content, SearchReady, SearchAlliances)

void AllianceMenuInfo::OnEnable() {
  Listen(searchInput->onValueChanged, &AllianceMenuInfo::OnSearchValueChanged);
  ListenWhileOpen(tabs->Current.Changed, &AllianceMenuInfo::OnTabChanged);
  // Sets SearchReady for the text already in the field, before any change is reported.
  OnSearchValueChanged(searchInput->text);
}

void AllianceMenuInfo::OnShow(const GuiPageParameters& parameters) {
  const auto* cameFromAdvert = parameters.As<BooleanPageParameters>();
  // Has to be set before ShowAllianceAdvertIfRequired, which reads it.
  cameFromInterstitial_ = cameFromAdvert && cameFromAdvert->value;
  searchInput->text = "";
  ShowAllianceAdvertIfRequired();
  // Changing the tab runs OnTabChanged, which refreshes the list. If the tab is already the right
  // one no change is reported, so the list is asked for directly.
  if (tabs->Current != int(AllianceSubPages::Alliances)) {
    tabs->Show(AllianceSubPages::Alliances);  // which asks for them
  } else {
    RefreshTopAlliances();
  }
}

/// With what he has looked for, unless an alliance has let him in meanwhile.
void AllianceMenuInfo::OnReturn(const GuiPageParameters&) {
  if (!AllianceState::me) return content->AskAgain();
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_alliance_overview}, {.replaceCurrent = true});
}

void AllianceMenuInfo::OnTabChanged() {
  if (tabs->Current == int(AllianceSubPages::Alliances)) RefreshTopAlliances();
}

void AllianceMenuInfo::RefreshTopAlliances() {
  content->Ask({this, [](const AckHandler& answered) {
                  AllianceState::Instance->RefreshTopAlliances(answered);
                }});
}

void AllianceMenuInfo::OnSearchValueChanged(const std::string& text) {
  // An empty text is allowed even where it would fail as an alliance name; any other has to pass
  // the same check as the name of a new alliance.
  SearchReady = text.empty() || !ValidationUtils::ValidateAllianceName(text);
}

void AllianceMenuInfo::SearchAlliances() {
  if (!SearchReady) return;
  // The name is copied into the function, so repeating the query searches for the same text even
  // if the field has been edited since.
  content->Ask({this, [name = *searchInput->text](const AckHandler& answered) {
                  GameServer4X::Send(Server::FindAlliancesRequest{.nameSubstring = name}, answered);
                }});
}

/// For those who were never in an alliance, and not too often.
void AllianceMenuInfo::ShowAllianceAdvertIfRequired() {
  if (cameFromInterstitial_ || !PlayerState::me) return;
  if (PlayerState::me->GetStat(Stats::AlliancesJoined).Value != 0) return;
  const int limit =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::AllianceJoinPopupTimesPerSession);
  // With a limit of 2 the advert appears on the first two visits that qualify and not on the
  // third; a limit of 0 turns it off.
  if (numberOfTimesAdvertShown_ >= limit) return;
  ++numberOfTimesAdvertShown_;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_alliance_advert});
}
