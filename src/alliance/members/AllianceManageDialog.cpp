/*
 * Lets the player edit how an alliance presents itself: its recruiting status, join requirement,
 * language, tag line and bio. A choice in a drop-down, or the end of editing the level, sends a
 * request at once, while the two texts wait for SetTagline and SetBio. Each request goes through
 * Send under the one order that Change names. When that order opens or closes, ShowBusy flips
 * NetworkBusy, and on closing RefreshAlliance puts the alliance's data back into the controls.
 */
#include "alliance/members/AllianceManageDialog.h"

#include <charconv>

#include "definitions/AllianceDefinitions.h"
#include "definitions/CatalogueDefinitions.h"
#include "definitions/GameDefinitions.h"
#include "engine/language/Trim.h"
#include "engine/widgets/InputField.h"
#include "enums/AllianceJoinPrerequisites.h"
#include "enums/AllianceRecruitStatuses.h"
#include "enums/LabelTypes.h"
#include "enums/Languages.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/player/ValidationUtils.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "texts/StringTable.h"
#include "ui/formatting/TextFormatting.h"
#include "ui/lists/DropDownBox.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(AllianceManageDialog, recruitStatusDropDown, requirementsDropDown, languageDropDown,
        joinPrereqValueInput, taglineInput, bioInput, Alliance, HasJoinRequirement,
        TaglineReadyToSet, BioReadyToSet, TextProblem, NetworkBusy, SetTagline, SetBio)

namespace {

// Gives an empty string for a missing definition. The drop-downs are filled and later selected by
// this same text, so both sides have to go through here to match.
template <class Definition>
std::string NameOf(const Ref<Definition>& definition) {
  return definition ? definitions::GetString(definition->Labels, LabelTypes::Name) : "";
}

/// Leaves what the player is writing alone.
void ShowText(InputField& field, std::string& shown, const std::string& text) {
  // A field that still holds what was last shown is untouched and takes the new text. With "Old"
  // shown, a field holding "Old" becomes "New", while one holding "Draft" stays. The comparison
  // has to come before shown is overwritten.
  if (*field.text == shown) field.text = text;
  // Set even when the draft is kept, so that CheckTexts compares the draft with what the alliance
  // has now.
  shown = text;
}

/// Each waits for the one before, whatever it is about.
PlayerOrder Change() { return PlayerOrder::Of<Server::SetAllianceDisplayOptions>(); }

}  // namespace

void AllianceManageDialog::OnEnable() {
  ListenWhileOpen(AllianceState::OnAllianceUpdated, [this](const Ref<AllianceData>& updated) {
    // The event also comes for other alliances, which must not touch these controls.
    if (updated == *Alliance) RefreshAlliance();
  });
  ListenWhileOpen(PlayerOrder::Changed, &AllianceManageDialog::ShowBusy);
  Listen(joinPrereqValueInput->onEndEdit, &AllianceManageDialog::OnJoinPrereqValueEntered);
  for (const Handle<InputField>& field : {taglineInput, bioInput}) {
    Listen(field->onValueChanged, &AllianceManageDialog::CheckTexts);
    // The handler captures the plain pointer by value, because the loop variable refers into a
    // temporary list that is gone when editing ends.
    Listen(field->onEndEdit, [field = field.get()](const std::string& text) {
      field->text = std::string(Trim(text));
    });
  }
}

// Without an alliance in the parameters, the one shown before stays, together with any drafts in
// the fields.
void AllianceManageDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* about = parameters.As<AlliancePageParameters>();
  if (about && about->Alliance) {
    // ShowJoinRequirement doesn't write the level when an alliance has no requirement. Without
    // this, the level of the alliance before would stay in the field and be sent with the next
    // kind chosen.
    if (*Alliance != about->Alliance) joinPrereqValueInput->text = "";
    Alliance = about->Alliance;
    // Taking the fields' own texts as shown makes the test in ShowText succeed, so RefreshAlliance
    // replaces drafts left over from the last time.
    shownTagline_ = taglineInput->text;
    shownBio_ = bioInput->text;
    FillDropDowns();
  }
  // Read afresh, as a change sent earlier may still be open, and ShowBusy only reacts to
  // differences from this value.
  NetworkBusy = Change().IsOpen();
  RefreshAlliance();
}

/// Once a change is through, the dialog shows what holds: the server may have refused it.
void AllianceManageDialog::ShowBusy() {
  // Goes on only when the state of this order has flipped, so news that leaves it as it was does
  // nothing.
  if (NetworkBusy == Change().IsOpen()) return;
  NetworkBusy = !NetworkBusy;
  if (!NetworkBusy) RefreshAlliance();
}

void AllianceManageDialog::FillDropDowns() {
  // The exchange gives false on the first call and true from then on, so the entries are added
  // once in the life of the dialog and not again with each OnShow.
  if (std::exchange(firstInitialised_, true)) return;
  for (const auto& [status, definition] : GameDefinitions::AllianceRecruitStatuses) {
    recruitStatusDropDown->AddEntry(NameOf(definition),
                                    {this, [this, status] { OnRecruitStatusSelected(status); }});
  }
  for (const auto& [kind, definition] : GameDefinitions::AllianceJoinPrerequisites) {
    requirementsDropDown->AddEntry(NameOf(definition),
                                   {this, [this, kind] { OnJoinPrereqSelected(kind); }});
  }
  for (const auto& [language, definition] : GameDefinitions::LanguageDefinitions) {
    if (!definition->localised) continue;
    languageDropDown->AddEntry(definition->name,
                               {this, [this, language] { OnLanguageSelected(language); }});
  }
}

// Selects entries by their text, so FillDropDowns has to have run before; OnShow keeps that order.
void AllianceManageDialog::RefreshAlliance() {
  if (!*Alliance) return;
  const AllianceData& alliance = **Alliance;
  recruitStatusDropDown->SelectEntry(
      NameOf(GameDefinitions::AllianceRecruitStatuses[alliance.RecruitStatus]));
  ShowJoinRequirement(alliance);
  if (const auto language = GameDefinitions::LanguageDefinitions[alliance.Language]) {
    languageDropDown->SelectEntry(language->name);
  }
  ShowText(*taglineInput, shownTagline_, alliance.tagLine);
  ShowText(*bioInput, shownBio_, alliance.bio);
  CheckTexts();
}

// Only the first prerequisite is shown. An empty list leaves the kind at None, which selects the
// entry of that name and leaves the level field as it is.
void AllianceManageDialog::ShowJoinRequirement(const AllianceData& alliance) {
  HasJoinRequirement = !alliance.JoinPrerequisites.empty();
  auto kind = AllianceJoinPrerequisites::None;
  if (HasJoinRequirement) {
    const Server::Prerequisite& first = alliance.JoinPrerequisites.front();
    kind = AllianceJoinPrerequisites(first.prerequisiteType);
    // News that arrives while the player is typing must not overwrite his number.
    if (!joinPrereqValueInput->IsEditing()) {
      joinPrereqValueInput->text = std::to_string(first.level);
    }
  }
  requirementsDropDown->SelectEntry(NameOf(GameDefinitions::AllianceJoinPrerequisites[kind]));
}

void AllianceManageDialog::OnRecruitStatusSelected(AllianceRecruitStatuses status) {
  if (!*Alliance || (*Alliance)->RecruitStatus == status) return;
  Send(Server::ChangeAllianceRecruitStatus{.recruitStatus = status});
}

// The whole text has to be a number that fits an int. "12" gives 12, but "12a" stops at the
// letter, before the end, and gives none, as do an empty field, a leading space and a number too
// large.
std::optional<int> AllianceManageDialog::EnteredLevel() const {
  const std::string& text = joinPrereqValueInput->text;
  int level = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), level);
  const bool isNumber = error == std::errc() && end == text.data() + text.size();
  return isNumber ? std::optional(level) : std::nullopt;
}

// A kind can be chosen before any level is entered; it is then sent with level 0.
void AllianceManageDialog::OnJoinPrereqSelected(AllianceJoinPrerequisites kind) {
  SendJoinRequirement(kind, EnteredLevel().value_or(0));
}

void AllianceManageDialog::OnJoinPrereqValueEntered() {
  if (!*Alliance || (*Alliance)->JoinPrerequisites.empty()) return;
  const Server::Prerequisite& first = (*Alliance)->JoinPrerequisites.front();
  const std::optional<int> level = EnteredLevel();
  // There is nothing to send for an unreadable or unchanged level, so the field goes back to
  // showing what the alliance has.
  if (!level || level == first.level) return ShowJoinRequirement(**Alliance);
  SendJoinRequirement(AllianceJoinPrerequisites(first.prerequisiteType), *level);
}

void AllianceManageDialog::SendJoinRequirement(AllianceJoinPrerequisites kind, int level) {
  // Shows the number that is really sent: an empty field turns to "0" when a kind is chosen.
  joinPrereqValueInput->text = std::to_string(level);
  Server::SetAllianceJoinPrerequisites request;
  // For None the list stays empty, just as ShowJoinRequirement reads an empty list as None.
  if (kind != AllianceJoinPrerequisites::None) {
    request.joinPrerequisites.push_back(
        {.prerequisiteType = PrerequisiteTypes(kind), .level = level, .count = 1});
  }
  Send(request);
}

void AllianceManageDialog::OnLanguageSelected(Languages language) {
  Send(Server::SetAllianceDisplayOptions{.language = language});
}

void AllianceManageDialog::CheckTexts() {
  const std::string &tagline = taglineInput->text, &bio = bioInput->text;
  const ValidationUtils::Failure ofTagline = ValidationUtils::ValidateAllianceTagLine(tagline);
  const ValidationUtils::Failure ofBio = ValidationUtils::ValidateAllianceBio(bio);
  // A text can be set when it is valid and differs from what the alliance had when last shown.
  // RefreshAlliance therefore calls this after updating the shown texts.
  TaglineReadyToSet = !ofTagline && tagline != shownTagline_;
  BioReadyToSet = !ofBio && bio != shownBio_;
  const auto problem = [](const std::string& text, ValidationUtils::Failure failure, Strings name) {
    return TextFormatting::InputProblem(text, failure, StringTable::GetString(name));
  };
  // There is room for one problem: that of the bio appears only once the tag line has none.
  const auto first = problem(tagline, ofTagline, Strings::ALLIANCE_TAGLINE);
  TextProblem = first ? *first : problem(bio, ofBio, Strings::ALLIANCE_BIO).value_or("");
}

void AllianceManageDialog::SetTagline() {
  Send(Server::SetAllianceDisplayOptions{.tagLine = taglineInput->text});
}

void AllianceManageDialog::SetBio() {
  Send(Server::SetAllianceDisplayOptions{.bio = bioInput->text});
}

// Needs an alliance to be shown, since its settings are copied before the message goes out.
template <class Message>
void AllianceManageDialog::Send(const Message& message) {
  const auto settings = [this] {
    const AllianceData& alliance = **Alliance;
    return std::tuple(alliance.RecruitStatus, alliance.JoinPrerequisites, alliance.Language,
                      alliance.tagLine, alliance.bio);
  };
  // The tuple holds copies from the time of sending, while settings() reads the alliance again
  // when the answer comes. A difference tells WithResult that the change took effect, whatever the
  // status says by itself.
  const auto answered = [settings, before = settings()](int, int status) {
    RefusalMessage::ShowIfRefused(WithResult(status, settings() != before));
  };
  GameServer4X::Send(message, Change().UntilAnswered({this, answered}));
}
