/*
 * Works out from the time since the last collection how many crystals a residence holds, and sends
 * the order to collect them. Level and game settings give the yield per step and the upper limit.
 * The dialog and the alert share these functions, and the open order, looked up by residence,
 * tells both that a collection is under way.
 */
#include "city/activities/Crystals.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "engine/language/Numbers.h"
#include "enums/Entities.h"
#include "enums/GlobalSettings.h"
#include "model/entities/Entity.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "protocol/Bases.h"
#include "ui/pages/RefusalMessage.h"

using enum GlobalSettings;

namespace {

// Adds the level raised to the exponent to the base: base 2, exponent 1.5 and level 4 give 2 + 8 =
// 10.
float AtLevel(int level, GlobalSettings base, GlobalSettings exponent) {
  return GameDefinitions::GlobalSettingAsFloat(base) +
         std::pow(float(level), GameDefinitions::GlobalSettingAsFloat(exponent));
}

// The residence's ID is part of the order, so waiting for one residence does not block another.
PlayerOrder OrderFor(const Entity& residence) {
  return PlayerOrder::Of<Server::CollectCrystals>(residence.ID);
}

}  // namespace

int Crystals::Available(const Entity& residence) {
  const DateTime now = ServerTime::CurrentTime(), since = residence.LastClearTime;
  // A last collection that lies ahead of the clock would give a negative amount.
  if (residence.Type != Entities::Residence || since > now) return 0;
  // Parts of a step count too: 90 seconds at 60 per step are 1.5 steps, which at 10 each make 15,
  // or 12 if that is the most.
  const float steps = float((now - since).TotalSeconds()) / float(SecondsPerStep());
  const float each = AtLevel(residence.Level, CrystalsLevelBaseValue, CrystalsLevelExponent);
  const float most =
      AtLevel(residence.Level, CrystalsMaximumBaseValue, CrystalsMaximumLevelExponent);
  return RoundToInt(std::min(steps * each, most));
}

bool Crystals::AreEnough(int crystals) {
  // The first test keeps zero from being enough even if the setting is 0.
  return crystals > 0 && crystals >= GameDefinitions::GlobalSettingAsInt(CrystalsMinimumToCollect);
}

double Crystals::SecondsPerStep() {
  // At least 1, since Available divides by it and callers use it as an interval.
  return std::max(1, GameDefinitions::GlobalSettingAsInt(CrystalsResourceTickSeconds));
}

bool Crystals::AreOnTheirWay(const Entity& residence) { return OrderFor(residence).IsOpen(); }

void Crystals::Collect(const Entity& residence, int estimated,
                       const Callback<void(int status)>& answered) {
  const auto told = [answered](int, int status) {
    answered(status);
    // After a lost line the residence shows whether they still wait there.
    if (IsRefused(status)) RefusalMessage::ShowIfRefused(status);
  };
  GameServer4X::Send(
      Server::CollectCrystals{.residenceId = residence.ID, .estimatedCrystals = estimated},
      OrderFor(residence).UntilAnswered({kNoOwner, told}));
}
