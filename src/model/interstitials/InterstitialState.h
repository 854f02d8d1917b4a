#pragma once

#include "core/DictionaryWithDefault.h"
#include "engine/values/Ref.h"
#include "model/ServerStateBase.h"
#include "model/interstitials/Interstitial.h"
#include "net/AckHandler.h"

/// The pop-ups that the server has queued for the player. One leaves when the server takes it out,
/// not when it was shown.
class InterstitialState : public ServerStateBase<InterstitialState> {
 public:
  /// By their ids.
  DictionaryWithDefault<std::string, Ref<Interstitial>> Interstitials;
  /// What is still to be shown, the most important first. Whoever shows them takes them out of
  /// here; every push fills it anew.
  std::vector<Ref<Interstitial>> SortedInterstitials;

  static Global<Event<>> _onUpdateInterstitialState;

  /// Tells the server how long it was shown, in seconds, whether it was closed without using its
  /// button, and whether it may come back.
  void RecordInterstitialView(const std::string& id, int viewedFor, bool dismissed, bool resurface,
                              AckHandler acknowledged = {});

 protected:
  void OnEnable() override;
  void ResetState() override;

 private:
  void OnInterstitialStateUpdated(const Server::UpdateInterstitialState& update);
};
