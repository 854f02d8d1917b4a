/*
 * Mirrors the server's equipment data and sends the player's orders to change it. Pushes from
 * GameServer4X update the owned pieces and the worn slots, then raise events for the listeners.
 * The requests change neither collection themselves: they mark the piece as busy, wait for the
 * answer and then check whether the state shows the wanted result. Worn entries refer to pieces by
 * id, so the owned pieces must be up to date before slots are resolved.
 */
#include "model/heroes/EquipmentState.h"

#include <algorithm>

#include "engine/objects/Members.h"
#include "enums/EquipmentSlots.h"
#include "model/heroes/Equipment.h"
#include "model/player/OnceKnown.h"
#include "model/player/PlayerState.h"
#include "model/player/ResourceInventoryInfo.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "protocol/Equipment.h"
#include "ui/pages/RefusalMessage.h"

MEMBERS(EquipmentState)

Global<Event<>> EquipmentState::_onUpdateEquipmentState;
Global<Event<>> EquipmentState::_onUpdateEquippedState;
Global<Event<const std::vector<Ref<Equipment>>&, const std::vector<ResourceAmount>&>>
    EquipmentState::_onEquipmentDestroyed;

void EquipmentState::OnEnable() {
  // The handlers of the two updates use PlayerState::me without a check, so they are wrapped in
  // OnceKnown. The one for destroyed pieces does not need the player and listens directly.
  Listen(GameServer4X::_onUpdateEquipmentState,
         OnceKnown::Hear(this, &EquipmentState::OnEquipmentStateUpdated));
  Listen(GameServer4X::_onUpdateEquippedState,
         OnceKnown::Hear(this, &EquipmentState::OnEquippedStateUpdated));
  Listen(GameServer4X::_onEquipmentDestroyed, &EquipmentState::OnEquipmentDestroyed);
}

void EquipmentState::ResetState() {
  // The next full update is then taken as a first one again, and its pieces are not shown as new.
  AreTold = false;
  HeroEquipment.Clear();
  EquippedEquipment.Clear();
  _onUpdateEquipmentState();
}

void EquipmentState::OnEquipmentStateUpdated(const Server::UpdateEquipmentState& update) {
  for (const Server::HeroEquipment& record : update.equipmentAdded) {
    // AreTold is still false during the first update, so what the player owned before does not
    // come in as new.
    AddOrRefresh(HeroEquipment, record.equipmentId.value_or(""), record, AreTold);
  }
  // Removal comes after adding, so an id in both lists ends up removed.
  for (const std::string& id : update.equipmentRemoved) HeroEquipment.Remove(id);
  // The slots are resolved again after the pieces have changed, because an item whose piece was
  // not known before had left its slot empty.
  for (const Server::EquippedHeroEquipment& item : PlayerState::me->Equipment()) {
    UpdateEquipped(item);
  }
  AreTold = true;
  _onUpdateEquipmentState();
}

void EquipmentState::OnEquippedStateUpdated(const Server::UpdateEquippedState& update) {
  for (const Server::EquippedHeroEquipment& item : update.equippedItems) {
    UpdateEquipped(item);
    // The player keeps the item too, and OnEquipmentStateUpdated reads it back from there when the
    // pieces change.
    PlayerState::me->SetEquipment(item);
  }
  _onUpdateEquippedState();
}

void EquipmentState::UpdateEquipped(const Server::EquippedHeroEquipment& item) {
  // An id that is not among the owned pieces, such as that of an empty slot, puts a null entry
  // into the slot.
  const Ref<Equipment> piece = HeroEquipment[item.equipmentId];
  EquippedEquipment.Set(
      item.slot,
      piece ? New<ResourceInventoryInfo>(piece->Type, piece->Level, piece->Id) : nullptr);
}

void EquipmentState::OnEquipmentDestroyed(const Server::EquipmentDestroyed& destroyed) {
  std::vector<Ref<Equipment>> pieces;
  for (const std::string& id : destroyed.equipmentIds) {
    // The piece is collected before it is removed, so that listeners of the event can still read
    // what was destroyed.
    if (const Ref<Equipment> piece = HeroEquipment[id]) pieces.push_back(piece);
    HeroEquipment.Remove(id);
  }
  _onEquipmentDestroyed(pieces,
                        {destroyed.grantedMaterials.begin(), destroyed.grantedMaterials.end()});
  _onUpdateEquipmentState();
}

std::vector<Ref<Equipment>> EquipmentState::GetEquipmentByResourceType(Resources type,
                                                                       int level) const {
  std::vector<Ref<Equipment>> found;
  for (const auto& [id, piece] : HeroEquipment) {
    if (piece->Type == type && (level == 0 || piece->Level == level)) found.push_back(piece);
  }
  return found;
}

Ref<Equipment> EquipmentState::GetEquipped(EquipmentSlots slot) const {
  const Ref<ResourceInventoryInfo> worn = EquippedEquipment[slot];
  // The lookup goes through the owned pieces, so a destroyed piece gives null here while
  // IsEquipped still finds its id in the slot.
  return worn ? HeroEquipment[worn->EquipmentObjectId] : nullptr;
}

bool EquipmentState::IsEquipped(EquipmentSlots slot, std::string_view id) const {
  const Ref<ResourceInventoryInfo> worn = EquippedEquipment[slot];
  return worn && worn->EquipmentObjectId == id;
}

bool EquipmentState::IsEquipped(std::string_view id) const {
  return std::any_of(EquippedEquipment.begin(), EquippedEquipment.end(),
                     [&](const auto& entry) { return IsEquipped(entry.key, id); });
}

// Shared course of all requests. The piece may be null, as when an empty slot is cleared. The
// callback holds its own Ref, so the busy mark is taken off the same object even if the piece has
// left HeroEquipment by then.
template <class Request>
void EquipmentState::Send(const Request& request, const Ref<Equipment>& piece,
                          const Callback<bool()>& isDone, Answered answered) {
  SetStatus(StateStatus::Requesting);
  if (piece) piece->NetworkUpdateRequested();
  GameServer4X::Send(request,
                     {this, [this, piece, isDone, answered = std::move(answered)](int, int told) {
                        if (piece) piece->NetworkUpdateReceived();
                        // isDone is asked only now, when the answer is there, so it judges the
                        // state as the pushes have left it.
                        const int status = WithResult(told, isDone());
                        RefusalMessage::ShowIfRefused(status);
                        // The caller hears the result while the status is still Requesting; Idle
                        // follows after it.
                        answered(status);
                        SetStatus(StateStatus::Idle);
                      }});
}

/// Of several orders for the same slot the last one counts.
Callback<bool()> EquipmentState::HasObeyed(EquipmentSlots slot, const std::string& pieceId) {
  // If A and then B are ordered for one slot, wanted_ holds B when the answer for A comes, so A
  // passes whatever is worn. The answer for B passes only if B is worn.
  wanted_.Set(slot, pieceId);
  return {this, [=, this] {
            const Ref<Equipment> worn = GetEquipped(slot);
            // An empty slot compares as "", which is also the id that RequestUnequip asks for.
            return wanted_[slot] != pieceId || (worn ? worn->Id : "") == pieceId;
          }};
}

void EquipmentState::RequestEquip(const Ref<Equipment>& piece, Answered answered) {
  Send(Server::ModifyEquipment{.equipmentId = piece->Id, .slot = piece->Slot}, piece,
       HasObeyed(piece->Slot, piece->Id), std::move(answered));
}

void EquipmentState::RequestUnequip(EquipmentSlots slot, Answered answered) {
  Send(Server::ModifyEquipment{.slot = slot}, GetEquipped(slot), HasObeyed(slot, ""),
       std::move(answered));
}

void EquipmentState::RequestDestroy(const Ref<Equipment>& piece, bool grantMaterials,
                                    Answered answered) {
  // Done means that the id is no longer among the owned pieces.
  Send(Server::DestroyEquipment{.playerId = PlayerState::me->PlayerId,
                                .equipmentId = piece->Id,
                                .grantRewards = grantMaterials},
       piece, {this, [this, piece] { return !HeroEquipment[piece->Id]; }}, std::move(answered));
}
