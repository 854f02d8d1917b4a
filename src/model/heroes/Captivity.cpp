/*
 * Answers whether the local player may capture or sacrifice a given hero, from his own lists of
 * subjects and captives, the hero's state and the global settings. Nothing is cached, so each call
 * reflects the present data. The checks merely answer; none changes a hero.
 */
#include "model/heroes/Captivity.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "enums/CityTiles.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/HeroStates.h"
#include "model/entities/CityFacts.h"
#include "model/heroes/HeroInfo.h"
#include "model/player/PlayerState.h"
#include "net/ServerTime.h"
#include "ui/pages/MenuSystem.h"

bool Captivity::IsMySubject(const HeroInfo& hero) {
  const Ref<Player>& me = PlayerState::me;
  // False while the player, his hero info or the hero's owner is unknown.
  return me && me->HeroInfo && hero.HeroPlayer &&
         std::ranges::count(me->HeroInfo->Subjects, hero.HeroPlayer->PlayerId) > 0;
}

bool Captivity::PrisonHasSpace() {
  const Ref<Player>& me = PlayerState::me;
  // With a capacity of 5, four captives leave room and five don't.
  return me && me->HeroInfo &&
         int(me->HeroInfo->Captives.size()) <
             GameDefinitions::GlobalSettingAsInt(GlobalSettings::PrisonCapacity);
}

bool Captivity::CastleIsAtCapturableLevel(const HeroInfo& hero) {
  return hero.CastleLevel >=
         GameDefinitions::GlobalSettingAsInt(GlobalSettings::MinimumCastleCaptureLevel);
}

bool Captivity::CanCapture(const HeroInfo& hero) {
  return hero.HeroState == HeroStates::Free && IsMySubject(hero) &&
         CastleIsAtCapturableLevel(hero) && PrisonHasSpace();
}

DateTime Captivity::SacrificeTime(const HeroInfo& hero) {
  // Counts from the last change of state, which is the capture only while the hero is captured;
  // CanSacrifice therefore checks the state first.
  return hero.LastStateChange + TimeSpan::FromSeconds(GameDefinitions::GlobalSettingAsInt(
                                    GlobalSettings::SacrificeCaptureDurationSeconds));
}

bool Captivity::CanSacrifice(const HeroInfo& hero) {
  return hero.HeroState == HeroStates::Captured && IsMySubject(hero) &&
         ServerTime::CurrentTime() >= SacrificeTime(hero);
}

void Captivity::ShowSubjugationCamp() {
  MenuSystem::MoveToPage(
      {GuiPageIdentifier::s_menu_city_map, CityPageParameters{CityTiles::SubjugationCamp}},
      {.replaceCurrent = true, .flattenStack = true});
}
