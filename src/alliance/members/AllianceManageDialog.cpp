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
#include "net/GameServer4X.h"
#include "texts/StringTable.h"
#include "ui/formatting/TextFormatting.h"
#include "ui/lists/DropDownBox.h"

MEMBERS(AllianceManageDialog, recruitStatusDropDown, requirementsDropDown, languageDropDown,
        joinPrereqValueInput, taglineInput, bioInput, Alliance, HasJoinRequirement,
        TaglineReadyToSet, BioReadyToSet, TextProblem, NetworkBusy, SetTagline, SetBio)

namespace {

template <class Definition>
std::string NameOf(const Ref<Definition>& definition) {
  return definition ? definitions::GetString(definition->Labels, LabelTypes::Name) : "";
}

/// Leaves what the player is writing alone.
void ShowText(InputField& field, std::string& shown, const std::string& text) {
  if (*field.text == shown) field.text = text;
  shown = text;
}

}  // namespace

void AllianceManageDialog::OnEnable() {
  Listen(AllianceState::OnAllianceUpdated, [this](const Ref<AllianceData>& updated) {
    if (updated == *Alliance) RefreshAlliance();
  });
  Listen(joinPrereqValueInput->onEndEdit, &AllianceManageDialog::OnJoinPrereqValueEntered);
  Listen(taglineInput->onValueChanged, &AllianceManageDialog::OnTaglineValueChanged);
  Listen(bioInput->onValueChanged, &AllianceManageDialog::OnBioValueChanged);
  for (const Handle<InputField>& field : {taglineInput, bioInput}) {
    Listen(field->onEndEdit, [field = field.get()](const std::string& text) {
      field->text = std::string(Trim(text));
    });
  }
}

void AllianceManageDialog::OnShow(const GuiPageParameters& parameters) {
  const auto* about = parameters.As<AlliancePageParameters>();
  if (!about || !about->Alliance) return;
  Alliance = about->Alliance;
  shownTagline_ = taglineInput->text;
  shownBio_ = bioInput->text;
  FillDropDowns();
  RefreshAlliance();
}

void AllianceManageDialog::FillDropDowns() {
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
  OnBioValueChanged();
  OnTaglineValueChanged();
  NetworkBusy = false;
}

void AllianceManageDialog::ShowJoinRequirement(const AllianceData& alliance) {
  HasJoinRequirement = !alliance.JoinPrerequisites.empty();
  auto kind = AllianceJoinPrerequisites::None;
  if (HasJoinRequirement) {
    const Server::Prerequisite& first = alliance.JoinPrerequisites.front();
    kind = AllianceJoinPrerequisites(first.prerequisiteType);
    joinPrereqValueInput->text = std::to_string(first.level);
  }
  requirementsDropDown->SelectEntry(NameOf(GameDefinitions::AllianceJoinPrerequisites[kind]));
}

void AllianceManageDialog::OnRecruitStatusSelected(AllianceRecruitStatuses status) {
  if (!*Alliance || (*Alliance)->RecruitStatus == status) return;
  Send(Server::ChangeAllianceRecruitStatus{.recruitStatus = status});
}

int AllianceManageDialog::EnteredLevel() const {
  const std::string& text = joinPrereqValueInput->text;
  int level = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), level);
  return error == std::errc() && end == text.data() + text.size() ? level : 0;
}

void AllianceManageDialog::OnJoinPrereqSelected(AllianceJoinPrerequisites kind) {
  SendJoinRequirement(kind, EnteredLevel());
}

void AllianceManageDialog::OnJoinPrereqValueEntered() {
  if (!*Alliance || (*Alliance)->JoinPrerequisites.empty()) return;
  const Server::Prerequisite& first = (*Alliance)->JoinPrerequisites.front();
  if (EnteredLevel() == first.level) return;
  SendJoinRequirement(AllianceJoinPrerequisites(first.prerequisiteType), EnteredLevel());
}

void AllianceManageDialog::SendJoinRequirement(AllianceJoinPrerequisites kind, int level) {
  joinPrereqValueInput->text = std::to_string(level);
  Server::SetAllianceJoinPrerequisites request;
  if (kind != AllianceJoinPrerequisites::None) {
    request.joinPrerequisites.push_back(
        {.prerequisiteType = PrerequisiteTypes(kind), .level = level, .count = 1});
  }
  Send(request);
}

void AllianceManageDialog::OnLanguageSelected(Languages language) {
  Send(Server::SetAllianceDisplayOptions{.language = language});
}

void AllianceManageDialog::OnTaglineValueChanged() {
  const std::string& text = taglineInput->text;
  const ValidationUtils::Failure failure = ValidationUtils::ValidateAllianceTagLine(text);
  TextProblem =
      TextFormatting::InputProblem(text, failure, StringTable::GetString(Strings::ALLIANCE_TAGLINE))
          .value_or("");
  TaglineReadyToSet = !failure && text != shownTagline_;
}

void AllianceManageDialog::OnBioValueChanged() {
  const std::string& text = bioInput->text;
  const ValidationUtils::Failure failure = ValidationUtils::ValidateAllianceBio(text);
  TextProblem =
      TextFormatting::InputProblem(text, failure, StringTable::GetString(Strings::ALLIANCE_BIO))
          .value_or("");
  BioReadyToSet = !failure && text != shownBio_;
}

void AllianceManageDialog::SetTagline() {
  Send(Server::SetAllianceDisplayOptions{.tagLine = taglineInput->text});
}

void AllianceManageDialog::SetBio() {
  Send(Server::SetAllianceDisplayOptions{.bio = bioInput->text});
}

/// The alliance's update comes before the acknowledgement. Where there is none, because the server
/// has refused the change or there was nothing to change, the dialog shows again what holds.
template <class Message>
void AllianceManageDialog::Send(const Message& message) {
  NetworkBusy = true;
  GameServer4X::Send(message, {this, &AllianceManageDialog::RefreshAlliance});
}
