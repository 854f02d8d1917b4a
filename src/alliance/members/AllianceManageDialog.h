#pragma once

#include "engine/objects/Bindable.h"
#include "model/alliance/AllianceData.h"
#include "net/AckHandler.h"
#include "ui/pages/GuiPageContent.h"

class DropDownBox;
class InputField;
enum class AllianceJoinPrerequisites : std::int32_t;

/// How an alliance shows itself, and whom it takes. Every change is sent at once.
class AllianceManageDialog : public GuiPageContent {
 public:
  Handle<DropDownBox> recruitStatusDropDown, requirementsDropDown, languageDropDown;
  Handle<InputField> joinPrereqValueInput, taglineInput, bioInput;

  Bindable<Ref<AllianceData>> Alliance;
  Bindable<bool> HasJoinRequirement;
  Bindable<bool> TaglineReadyToSet, BioReadyToSet;
  Bindable<std::string> TextProblem;  ///< of the tag line, else of the bio
  Bindable<bool> NetworkBusy;

  void SetTagline();
  void SetBio();

 protected:
  void OnEnable() override;
  /// With AlliancePageParameters.
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  void FillDropDowns();
  void RefreshAlliance();
  void ShowBusy();
  void ShowJoinRequirement(const AllianceData& alliance);

  void OnRecruitStatusSelected(AllianceRecruitStatuses status);
  void OnJoinPrereqSelected(AllianceJoinPrerequisites kind);
  void OnJoinPrereqValueEntered();
  void OnLanguageSelected(Languages language);
  void CheckTexts();

  /// None where the field holds no number.
  std::optional<int> EnteredLevel() const;
  void SendJoinRequirement(AllianceJoinPrerequisites kind, int level);
  template <class Message>
  void Send(const Message& message);

  bool firstInitialised_ = false;
  std::string shownTagline_, shownBio_;  // as the alliance had them when they were shown
};
