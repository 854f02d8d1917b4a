#pragma once

#include "engine/objects/Bindable.h"
#include "texts/OptionallyLocalisedString.h"
#include "ui/pages/GuiPageContent.h"

class InputField;
namespace Server {
struct UpgradeAccountStatus;
}

/// Base of the pages on which a player gives the e-mail address and the password of his account.
/// While he types, they tell what is still wrong.
class AccountForm : public GuiPageContent {
 public:
  Handle<InputField> email, password, repeatPassword;  // the scene sets them

  Bindable<bool> InvalidEmail;
  Bindable<bool> InvalidPassword;        // too short
  Bindable<bool> InvalidRepeatPassword;  // too short, or another one
  Bindable<bool> FormIsValid;
  Bindable<std::string> Missing;  // what to do first; empty once the form is valid
  Bindable<bool> Processing;      // the server has been asked

  // The fields call these.
  void OnEmailChanged();
  virtual void OnPasswordChanged();
  void OnRepeatPasswordChanged();

 protected:
  void OnCreate() override;
  // Those who override these call them.
  void OnShow(const GuiPageParameters&) override;
  /// Forgets the passwords, unless a message or question only covers the form.
  void OnHide(const GuiPageParameters&) override { ForgetOnceClosed(); }

  virtual bool NeedsRepetition() const { return true; }
  /// The server is asked. Of all forms the last that did so tells the player what came of it,
  /// wherever he is by then; also when the line has broken meanwhile.
  void BeginToWait();
  /// Whether the answer that has come is for this form.
  bool EndsTheWait();
  /// In front of the form, which can be used again when the message is gone.
  void ShowMessage(OptionallyLocalisedString heading, OptionallyLocalisedString message);
  /// The account waits until the player follows the link in the mail, or he hears what is wrong.
  void OnUpgradeAccountStatus(const Server::UpgradeAccountStatus& answer);
  void OnRegistrationSent(int messageId, int status);
  /// Whether nothing came of what was asked: after a lost line the answer may have come before.
  bool HasFailed(int messageId, int status) const;
  void RefreshFormValidation();

 private:
  void ForgetOnceClosed();

  GuiPageParameters message_;  // the last one
};

void CloseAccountForms();
/// Remembers that the account waits for that, and tells the player in place of the form.
void AskToVerifyEmail();
