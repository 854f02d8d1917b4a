#pragma once

#include "core/DictionaryWithNew.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "model/bases/Monument.h"

class DonationRecord;
class Slider;

/// The player chooses what he gives for the monument. Others give meanwhile: the form follows that,
/// and begins anew with each step.
class DonateMonumentView : public Component {
 public:
  using Amounts = DictionaryWithNew<Resources, Bindable<std::int64_t>>;

  Amounts DonateAmountResources;  // chosen
  Amounts TotalNeededResources;   // for the whole step
  Amounts NeededAmountResources;  // still
  Amounts PlayerAmountResources;  // that the player has
  Amounts MaxDonationResources;   // that he can give
  Bindable<bool> CanDonate;       // he has chosen something, and no gift is on its way
  std::vector<Handle<Slider>> Sliders;

  void SetMonument(Ref<const Monument> monument);
  void Refresh();
  void ResetDonationAmount();
  /// A part of what he can give.
  void SetDonationAmount(float part, Resources type);
  void Donate();
  void InitiateUpgrade();

  // For the sliders.
  void SetDonationAmountWood(float part);
  void SetDonationAmountStone(float part);
  void SetDonationAmountIron(float part);
  void SetDonationAmountMana(float part);
  void SetDonationAmountSouls(float part);

 protected:
  void OnEnable() override;

 private:
  void OnMonumentUpdated();
  void ShowWhetherHeCan();

  Ref<const Monument> monument_;
};

/// Who gave what for the monument.
class MonumentDonationsView : public Component {
 public:
  Bindable<bool> Loading{true};
  Bindable<std::vector<Ref<DonationRecord>>> DonationsList;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Request();
  void OnDonationRecordsResponse();
};
