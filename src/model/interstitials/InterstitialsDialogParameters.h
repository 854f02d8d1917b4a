#pragma once

#include "definitions/Definition.h"
#include "engine/math/Vector2.h"
#include "engine/values/Ref.h"
#include "protocol/Interstitials.h"
#include "texts/OptionallyLocalisedString.h"

struct BroadcastDefinition;

/// What the dialogs of pop-ups are told: the message, and the texts and pictures of their kind.
/// Every pop-up is one of its own.
struct InterstitialsDialogParameters {
  InterstitialTypes type{};
  OptionallyLocalisedString message;
  LabelMap labels;
  ImageMap images;
  bool operator==(const InterstitialsDialogParameters&) const { return false; }
};

/// For s_dialog_interstitials_small.
struct SmallInterstitialsDialogParameters : InterstitialsDialogParameters {
  Vector2 location;  // on the map, where the news are from there
};

/// News of the player's hero, and of subjugations.
struct PlayerInterstitialsDialogParameters : InterstitialsDialogParameters {
  Server::SubjugationInterstitialData subjugationData;
};

/// For s_dialog_alliance_request_accept.
struct AllianceInterstitialsDialogParameters : InterstitialsDialogParameters {
  Server::AllianceInterstitialData allianceData;
};

/// The player has a new vassal.
struct SubjugationSuccessInterstitialsDialogParameters : InterstitialsDialogParameters {
  Server::SubjugationSuccessInterstitialData subjugationSuccessData;
};

/// For s_dialog_interstitials_broadcast.
struct BroadcastInterstitialsDialogParameters {
  Ref<BroadcastDefinition> broadcastData;
  bool operator==(const BroadcastInterstitialsDialogParameters&) const = default;
};
