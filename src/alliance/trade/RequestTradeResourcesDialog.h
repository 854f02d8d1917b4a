#pragma once

#include "engine/objects/Bindable.h"
#include "engine/values/Ref.h"
#include "ui/pages/GuiPageContent.h"

class AllianceData;
enum class Resources : std::int32_t;

/// One of the resources that the player can want of his alliance.
class TradeResourceView : public Component {
 public:
  Resources resource{};         // the scene sets it
  Bindable<float> Weight;       // where its slider stands, from 0 to 1
  Bindable<int> RequestAmount;  // to which that comes, beside the other resources
  Bindable<int> Percent;        // of all that he wants
  float ShownWeight = 0;        // as the alliance had it when it was shown

  void OnAmountChanged(float weight) { Weight = weight; }
};

/// The player says what he wants of his alliance. All resources share one amount.
class RequestTradeResourcesDialog : public GuiPageContent {
 public:
  Bindable<int> TotalRequests, MaxRequests;
  Bindable<bool> Sending;      // until the server has answered
  Bindable<bool> AnySelected;  // something differs from what the alliance knows

  void SendRequest();

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
  void OnReturn(const GuiPageParameters&) override;

 private:
  void AllianceUpdated(const Ref<AllianceData>& alliance);
  /// What the player has moved stays.
  void Refresh();
  void UpdateResourceRequests();

  std::vector<Handle<TradeResourceView>> resourceViews_;
};
