#pragma once

#include "engine/values/Ref.h"
#include "protocol/Shared.h"
#include "ui/pages/GuiPageContent.h"

class ServerContent;
class StoreBundleView;
class Tile;
enum class StoreBundles : std::int32_t;
enum class Resources : std::int32_t;
enum class Strings : std::int32_t;
enum class Teleports : std::int32_t;
namespace Server {
struct ValidateTeleportResponse;
}

/// The rune that a teleport takes, and the pack of the store that has one.
struct TeleportRune {
  static TeleportRune For(Teleports type);

  Resources resource{};
  StoreBundles pack{};
};

/// Asks whether the city, or the alliance's monument, shall move to a place on the map: the rules
/// with the server's verdict, how long it takes, and the rune, which the player can buy here.
class TeleportDialog : public GuiPageContent {
 public:
  Handle<StoreBundleView> runeBundleView;
  Handle<ServerContent> verdict;  ///< on the place

  Bindable<std::vector<Server::ValidationReason>> ValidationList;
  Bindable<bool> AllValid;
  Bindable<bool> IsMonumentTeleport, CanMoveMonument;
  Bindable<Strings> Question, Deed;  ///< about the city, or the monument
  Bindable<Vector2> TileLocation;
  Bindable<std::string> PreparationTimeString, CooldownTimeString;
  Bindable<int> RunesOwned;
  Bindable<bool> CanConfirm, CanBuy;  ///< with a rune of his own, or with one of the store

  // What buttons do.
  void Confirm();
  void ConfirmAfterRunePurchase();
  void ToggleMonument(bool on);

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters& parameters) override;
  void OnReturn(const GuiPageParameters&) override { ShowStock(); }

 private:
  /// What was asked about when the player bought a rune for it.
  struct Order {
    Ref<Tile> place;
    Teleports type;
    int login = 0;  // in which he did
  };

  void OnDialogsChanged();
  Teleports GetTeleportType() const;
  void ShowKind();
  void ShowStock();
  void RequestValidate();
  void OnValidateResponse(const Server::ValidateTeleportResponse& response);
  void OnRuneBought(const Order& order, bool success);
  static void Send(const Order& order);

  Ref<Tile> place_;  // none while it is closed
};
