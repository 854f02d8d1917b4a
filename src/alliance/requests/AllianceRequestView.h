#pragma once

#include "alliance/requests/AllianceRequest.h"
#include "ui/lists/DynamicListView.h"

class Subjugator;

/// Who wants to come into the player's alliance, and what the player may answer. An answer is about
/// the request that the view shows at that moment, and is not sent where somebody else has given
/// one.
class AllianceRequestView : public ItemView<AllianceRequest> {
 public:
  Bindable<std::string> Name, Message, InvitedByName, LeaderName;
  Bindable<std::string> About;  ///< what it is
  Bindable<bool> IsAlliance, Invitation, HasInviter;
  Bindable<std::int64_t> TimeOfRequest;  ///< in milliseconds since 1970
  Bindable<bool> HasTime;

  Bindable<bool> IsSubjugated, IsYourVassal;
  Bindable<std::string> SubjugatorName;
  // Why the alliance can't take them in.
  Bindable<bool> LocalAllianceIsSubjugated, InsufficientRoomToAccept;

  Bindable<bool> CanAcceptRequest;
  Bindable<bool> CanRejectRequest, CanWithdrawRequest;  ///< the latter: the alliance's own
  Bindable<bool> Busy;                                  ///< the player's answer is on its way
  /// The request was answered, by the player or by somebody else.
  Event<> Answered;

  void Refresh() override;

  // What buttons do.
  void ViewRequestDetails();
  void ViewDetails();
  void AcceptRequest();
  void RejectRequest();  ///< or withdraws it

 protected:
  void OnEnable() override;

 private:
  void ShowSubjugation(const Ref<Subjugator>& subjugator);
  void ShowRoom();
  void ShowWhatThePlayerMayDo();
  void ShowBusy();
  template <class Answer>
  void Send(const Answer& answer);
  void OnAnswered(const AllianceRequest& request, int status);
};
