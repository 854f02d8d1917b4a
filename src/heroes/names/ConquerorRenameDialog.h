#pragma once

#include "definitions/ResourceAmount.h"
#include "engine/math/Colour.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

class InputField;
enum class ErrorTypes : std::int32_t;
namespace Server {
struct RequestRenameHeroResult;
}

/// Gives the player's hero another name. The first one is free; each further one takes a token,
/// which can be bought here. The server checks a name as soon as it is entered, and tells apart
/// from its acknowledgements what it thinks of it.
class ConquerorRenameDialog : public GuiPageContent {
 public:
  Handle<InputField> inputField;
  Colour originalNameColour, validNameColour, invalidNameColour;

  Bindable<std::string> CurrentName;  ///< when the dialog opens
  Bindable<bool> HasChosenName;
  Bindable<int> HeroRenameTokenAmount;
  Bindable<ResourceAmount> PremiumCost;  ///< of a token
  Bindable<int> MinNameLength, MaxNameLength;

  // Of what is entered.
  Bindable<bool> NameValidForPurchase, ShowNameValidityWarning;
  Bindable<std::string> NameValidityWarning;
  Bindable<Colour> InputTextColour;

  Bindable<bool> ServerValidationInProgress, RenameInProgress;

  // What buttons do, with what is entered.
  void SetCurrentName();
  void PurchaseRenameToken();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters& parameters) override;
  void OnHide(const GuiPageParameters&) override;

 private:
  void ShowPrice();
  void ValidateName(const std::string& name);
  void ValidateNameWithServer(const std::string& name);
  void OnVerdict(const Server::RequestRenameHeroResult& verdict);
  void BuyTokenFor(const std::string& name);
  void Rename(const std::string& name);

  std::string checkedName_, newName_;
  std::string refusedName_;  // by the server
  ErrorTypes refusal_{};
};
