#pragma once

#include <memory>
#include <string>

#include "engine/values/Event.h"
#include "engine/values/Global.h"
#include "net/AckHandler.h"
#include "protocol/PacketType.h"

class NetworkItem;

/// Something that the player orders, and what it is for: the points of one monster to be taken
/// back, for example. It is open until it is answered, if need be after the next login, and so is
/// what its handler sends on at once. Pages ask it instead of remembering what they have sent: he
/// may leave them, and come back before the answer.
///
///   const auto order = PlayerOrder::Of<Server::ResetStatPoints>(monster->InventoryId);
///   if (order.IsOpen()) return;
///   GameServer4X::Send(request, order.UntilAnswered(acknowledged));
class PlayerOrder {
 public:
  /// `about` tells it from others that may go at the same time.
  template <class Request>
  static PlayerOrder Of(std::string about = {}) {
    return {TypeOf<Request>().id, std::move(about)};
  }
  bool operator==(const PlayerOrder&) const = default;

  bool IsOpen() const;
  /// What it is sent with. After a handled one it stays open a moment longer: the news may follow
  /// their acknowledgement, and until then everything looks as it was.
  AckHandler UntilAnswered(AckHandler acknowledged = {}) const;
  /// The same for an order about a model object, which is busy for as long.
  AckHandler UntilAnswered(NetworkItem& about, AckHandler acknowledged = {}) const;
  /// Open for as long as somebody has this, for what waits for more than an answer.
  std::shared_ptr<const void> KeepOpen() const;

  /// An order has begun, or is over.
  static Global<Event<>> Changed;

 private:
  PlayerOrder(std::int32_t request, std::string about)
      : request_(request), about_(std::move(about)) {}

  std::int32_t request_;
  std::string about_;
};
