#pragma once

#include "core/DictionaryWithDefault.h"
#include "engine/values/Ref.h"
#include "model/ServerStateBase.h"
#include "model/gifts/Gift.h"
#include "net/AckHandler.h"

namespace Server {
struct UpdateGiftState;
}

/// For the inventory, s_menu_player_inventory.
struct GiftInboxPageParameters {
  bool OpenGiftbox = false;
  bool operator==(const GiftInboxPageParameters&) const = default;
};

/// The player's inbox of gifts. A claimed one leaves when the server takes it out.
class GiftState : public ServerStateBase<GiftState> {
 public:
  /// By their ids.
  DictionaryWithDefault<std::string, Ref<Gift>> Gifts;
  /// As they are shown.
  std::vector<Ref<Gift>> SortedGifts;

  static Global<Event<>> _onUpdateGiftState;

  /// Won auctions arrive as gifts with cards.
  int CountGiftsWithCards() const;

  /// Once at a time: the gift is busy until the server has answered.
  void ClaimGift(const Ref<Gift>& gift);
  void DiscardExpired();
  bool IsDiscarding() const;

 protected:
  void OnEnable() override;
  void ResetState() override;

 private:
  void OnGiftStateUpdated(const Server::UpdateGiftState& update);
  /// How many can be claimed: fewer when the next one expires.
  void ShowBadge();
  Task ShowBadgeAfter(std::int64_t time);

  TaskHandle expiry_;
};
