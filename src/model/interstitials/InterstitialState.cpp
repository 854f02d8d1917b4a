/*
 * Keeps the queued pop-ups by id and derives from them a list sorted by priority. Each push
 * changes the first collection, rebuilds the second and then tells the listeners.
 */
#include "model/interstitials/InterstitialState.h"

#include "core/DictionaryExtensions.h"
#include "engine/language/StableSort.h"
#include "engine/objects/Members.h"
#include "net/GameServer4X.h"

MEMBERS(InterstitialState)

Global<Event<>> InterstitialState::_onUpdateInterstitialState;

void InterstitialState::OnEnable() {
  Listen(GameServer4X::_onUpdateInterstitialState, &InterstitialState::OnInterstitialStateUpdated);
}

void InterstitialState::ResetState() {
  Interstitials.Clear();
  SortedInterstitials.clear();
  _onUpdateInterstitialState();
}

void InterstitialState::OnInterstitialStateUpdated(const Server::UpdateInterstitialState& update) {
  for (const Server::Interstitial& record : update.added) {
    AddOrRefresh(Interstitials, record.id.value_or(""), record);
  }
  for (const std::string& id : update.removed) Interstitials.Remove(id);
  // The list is rebuilt from all pop-ups, so one that was taken out of it returns here unless the
  // server has removed it.
  SortedInterstitials = GetValues(Interstitials);
  StableSort(SortedInterstitials, [](const Ref<Interstitial>& a, const Ref<Interstitial>& b) {
    // A positive result puts b first, so priorities 1, 5, 3 become 5, 3, 1. Equal ones give 0 and
    // keep their order.
    return b->Priority > a->Priority ? 1 : b->Priority < a->Priority ? -1 : 0;
  });
  _onUpdateInterstitialState();
}

void InterstitialState::RecordInterstitialView(const std::string& id, int viewedFor, bool dismissed,
                                               bool resurface, AckHandler acknowledged) {
  GameServer4X::Send(
      Server::RecordInterstitialView{
          .id = id, .msViewedFor = viewedFor, .dismissed = dismissed, .resurface = resurface},
      std::move(acknowledged));
}
