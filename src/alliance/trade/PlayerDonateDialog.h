#pragma once

#include "engine/assets/Sprite.h"
#include "engine/objects/Bindable.h"
#include "ui/binding/BindingUtils.h"
#include "ui/pages/GuiPageContent.h"

class Slider;
enum class Resources : std::int32_t;

/// For s_dialog_player_donate: a member of the player's alliance, and what he wants.
struct PlayerDonateDialogParameters {
  std::string PlayerID;
  Resources Resource{};
  bool operator==(const PlayerDonateDialogParameters&) const = default;
};

/// The player sends a member of his alliance some of a resource. A part of it is lost on the way.
class PlayerDonateDialog : public GuiPageContent {
 public:
  Handle<Slider> slider;

  Bindable<std::string> PlayerID;
  LabelCells Labels;  // of the resource
  ImageCells Images;
  Bindable<int> ResourceOwned;
  Bindable<std::int64_t> DonationAmount, ReceivedAmount;  // what is sent, and what arrives
  Bindable<std::int64_t> MemberReceivedAmount;            // that he has then
  Bindable<std::int64_t> MemberRequestAmount;
  Bindable<float> TotalTradeEfficiency;  // the part that arrives, from 0 to 1
  Bindable<bool> Sending;                // him some of it, just now
  Bindable<bool> CanDonate;
  Bindable<bool> DonationAmountIsMax;
  Bindable<std::string> LimitTooltip;  // why it can't be more

  /// A part of the most that he can send, from 0 to 1.
  void SetDonationAmount(float part);
  void Donate();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;

 private:
  void Refresh();
  void ShowResource();
  void ShowWhetherHeCan();
  /// What he must send for all that the member still needs.
  float NeededAmount() const;
  std::string FindLimit();

  Resources resource_{};
  std::int64_t had_ = 0;  // the member, with what waits for him
  int most_ = 0;          // at once
};
