/*
 * Takes a name for a new alliance, checks it at each change and carries it through confirmation
 * and payment to the server. The path runs from CreateAlliance through Buy and
 * ConfirmCreateAlliance to OnAnswered, with the name passed along by value, so later edits of the
 * field do not alter what was confirmed. Busy mirrors whether an order to create an alliance is
 * open, and it is checked at the start of the path and again just before sending.
 */
#include "definitions/GameDefinitions.h"
#include "definitions/ResourceAmount.h"
#include "definitions/StoreDefinitions.h"
#include "engine/language/Trim.h"
#include "engine/objects/Bindable.h"
#include "engine/widgets/InputField.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/StoreItems.h"
#include "enums/Strings.h"
#include "model/alliance/AllianceState.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "model/player/ValidationUtils.h"
#include "model/store/SpendGate.h"
#include "net/PlayerOrder.h"
#include "protocol/Alliance.h"
#include "texts/StringTable.h"
#include "ui/formatting/TextFormatting.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GlobalSpinner.h"
#include "ui/pages/GuiPageContent.h"
#include "ui/pages/RefusalMessage.h"

namespace {

/// The player founds an alliance.
class AllianceCreateDialog : public GuiPageContent {
 public:
  Handle<InputField> AllianceName;

  Bindable<std::string> NameProblem;  ///< empty where there is nothing to say
  // CanCreate follows the check of the name; the castle level and the cost are published
  // separately and do not enter into it.
  Bindable<bool> CanCreate, Busy;
  Bindable<ResourceAmount> Cost;
  Bindable<int> RequiredCastleLevel;
  Bindable<bool> HasRequiredCastleLevel;

  /// Asks first.
  void CreateAlliance();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
  void OnReturn(const GuiPageParameters& parameters) override;

 private:
  void OnInputValueChanged(const std::string& text);
  void OnInputValueEndEdit(const std::string& text);
  void Buy(const std::string& name);
  void ConfirmCreateAlliance(const std::string& name);
  void OnAnswered(int status);
};

}  // namespace

MEMBERS(AllianceCreateDialog, AllianceName, NameProblem, CanCreate, Busy, Cost, RequiredCastleLevel,
        HasRequiredCastleLevel, CreateAlliance)

namespace {

constexpr auto kThis = GuiPageIdentifier::s_dialog_alliance_create;

// If the definitions have no such store item, the price is a default ResourceAmount.
ResourceAmount Price() {
  const Ref<StoreItem> item = GameDefinitions::StoreItems[StoreItems::CreateAlliance];
  return item ? item->Cost : ResourceAmount();
}

}  // namespace

void AllianceCreateDialog::OnEnable() {
  Listen(AllianceName->onValueChanged, &AllianceCreateDialog::OnInputValueChanged);
  Listen(AllianceName->onEndEdit, &AllianceCreateDialog::OnInputValueEndEdit);
  Listen(PlayerOrder::Changed,
         [this] { Busy = PlayerOrder::Of<Server::CreateAllianceRequest>().IsOpen(); });
  // Somebody has let him in meanwhile.
  Listen(AllianceState::OnPlayerJoinedAlliance, [] { DialogSystem::ClosePages({kThis}); });
}

void AllianceCreateDialog::OnShow(const GuiPageParameters& parameters) {
  AllianceName->text = "";
  // Called directly so that CanCreate and NameProblem fit the empty name even if the assignment
  // above changes nothing.
  OnInputValueChanged("");
  OnReturn(parameters);
}

// Reads again what may have changed while another page lay on top, and leaves the typed name
// alone. OnShow ends with it too.
void AllianceCreateDialog::OnReturn(const GuiPageParameters&) {
  const Ref<Player>& me = PlayerState::me;
  Cost = Price();
  RequiredCastleLevel =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::AllianceCreationCastleLevel);
  // Stays false while the player or his hero is not known.
  HasRequiredCastleLevel = me && me->HeroInfo && me->HeroInfo->CastleLevel >= RequiredCastleLevel;
}

void AllianceCreateDialog::OnInputValueChanged(const std::string& text) {
  const std::string_view trimmed = Trim(text);
  // Counts the leading blanks: "  Wolf" gives 2. For a text of blanks alone it is the whole
  // length, so that the field becomes empty.
  const std::size_t begin =
      trimmed.empty() ? text.size() : std::size_t(trimmed.data() - text.data());
  // Only leading blanks are cut while typing. Cutting trailing ones here would make it impossible
  // to type a space between two words, so they wait for the end of the edit.
  if (begin > 0) {
    AllianceName->text = text.substr(begin);  // which tells of the rest
    return;
  }
  const ValidationUtils::Failure failure = ValidationUtils::ValidateAllianceName(text);
  CanCreate = !failure;
  NameProblem =
      TextFormatting::InputProblem(text, failure, StringTable::GetString(Strings::ALLIANCE_NAME))
          .value_or("");
}

void AllianceCreateDialog::OnInputValueEndEdit(const std::string& text) {
  AllianceName->text = std::string(Trim(text));
}

void AllianceCreateDialog::CreateAlliance() {
  if (!CanCreate || Busy) return;
  // Trimmed once more, since trailing blanks may still be in the field if the edit has not ended.
  const std::string name(Trim(*AllianceName->text));
  ConfirmationDialog::ShowConfirm({.headingText = Strings::MENU_ALLIANCE,
                                   .infoText = {Strings::ALLIANCE_CREATE_CONFIRM, {name}},
                                   .okAction = {this, [this, name] { Buy(name); }},
                                   .okText = Strings::BUTTON_FOUND,
                                   .cancelText = Strings::BUTTON_LATER});
}

void AllianceCreateDialog::Buy(const std::string& name) {
  SpendGate::CanAffordOrPromptForGold({Price()}, StringTable::GetString(Strings::ALLIANCE_CREATE),
                                      {this, [this, name] { ConfirmCreateAlliance(name); }});
}

void AllianceCreateDialog::ConfirmCreateAlliance(const std::string& name) {
  // The confirmation and the gold prompt take time, so an order may have been opened since the
  // first check.
  if (Busy) return;
  // The handler below shares ownership of the spinner, which thus lives at least as long as the
  // handler does.
  const auto wait = std::make_shared<AnswerSpinner>(GlobalSpinner::Appears::AtOnce);
  AllianceState::Instance->CreateAlliance(name,
                                          {kNoOwner, [wait, dialog = Handle(*this)](int status) {
                                             // The handler has no owner and may run after the
                                             // dialog is gone, so it reaches the dialog through a
                                             // handle and checks it first.
                                             if (dialog) dialog->OnAnswered(status);
                                           }});
}

// A handled order closes the dialog, and a lost one shows a message and keeps the name for another
// attempt. Any other status counts as a refusal of the name.
void AllianceCreateDialog::OnAnswered(int status) {
  if (IsHandled(status)) return DialogSystem::CloseCurrentPage(kThis);
  if (IsLost(status)) return RefusalMessage::ShowLost();
  // The field is cleared before the message is set, because a change of the text runs
  // OnInputValueChanged, which would overwrite NameProblem.
  AllianceName->text = "";
  NameProblem = StringTable::GetString(Strings::ALLIANCE_CREATE_REFUSED);
  CanCreate = true;
}
