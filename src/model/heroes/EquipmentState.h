#pragma once

#include "core/DictionaryWithDefault.h"
#include "definitions/ResourceAmount.h"
#include "engine/values/Callback.h"
#include "engine/values/Ref.h"
#include "model/ServerStateBase.h"

class Equipment;
class ResourceInventoryInfo;
enum class EquipmentSlots : std::int32_t;
namespace Server {
struct EquipmentDestroyed;
struct EquippedHeroEquipment;
struct ModifyEquipment;
struct UpdateEquipmentState;
struct UpdateEquippedState;
}  // namespace Server

/// The pieces of equipment that the player owns, and those that his hero wears.
class EquipmentState : public ServerStateBase<EquipmentState> {
 public:
  using Answered = Callback<void(int status)>;

  /// In this session: what comes from now on is new.
  bool AreTold = false;

  /// All that the player owns, by their ids.
  DictionaryWithDefault<std::string, Ref<Equipment>> HeroEquipment;
  /// What is worn, as an entry of the inventory; none in an empty slot. A piece that is taken apart
  /// stays here until the server says what the slot holds then.
  DictionaryWithDefault<EquipmentSlots, Ref<ResourceInventoryInfo>> EquippedEquipment;

  static Global<Event<>> _onUpdateEquipmentState, _onUpdateEquippedState;
  /// Pieces were taken apart, and gave these materials.
  static Global<Event<const std::vector<Ref<Equipment>>&, const std::vector<ResourceAmount>&>>
      _onEquipmentDestroyed;

  /// In the order in which the player got them; level 0 is any.
  std::vector<Ref<Equipment>> GetEquipmentByResourceType(Resources type, int level = 0) const;
  /// The piece in that slot, if the player still owns it.
  Ref<Equipment> GetEquipped(EquipmentSlots slot) const;
  bool IsEquipped(EquipmentSlots slot, std::string_view id) const;
  bool IsEquipped(std::string_view id) const;

  void RequestEquip(const Ref<Equipment>& piece, Answered answered = {});
  void RequestUnequip(EquipmentSlots slot, Answered answered = {});
  /// Takes it apart, for its materials or for nothing.
  void RequestDestroy(const Ref<Equipment>& piece, bool grantMaterials, Answered answered = {});

 protected:
  void OnEnable() override;
  void ResetState() override;

 private:
  void OnEquipmentStateUpdated(const Server::UpdateEquipmentState& update);
  void OnEquippedStateUpdated(const Server::UpdateEquippedState& update);
  void OnEquipmentDestroyed(const Server::EquipmentDestroyed& destroyed);
  void UpdateEquipped(const Server::EquippedHeroEquipment& item);
  Callback<bool()> HasObeyed(EquipmentSlots slot, const std::string& pieceId);
  template <class Request>
  void Send(const Request& request, const Ref<Equipment>& piece, const Callback<bool()>& isDone,
            Answered answered);

  DictionaryWithDefault<EquipmentSlots, std::string> wanted_;  // the id of the piece, or none
};
