/*
 * Copies a hero's record into bindable fields and sends what the player does to him. Refresh runs
 * on updates of players, on changes of orders and on a timer; it first takes the newest record,
 * then lets ShowRelations run before ShowDeeds, which reads IsMySubject, and before the pictures,
 * which read HeroState. The buttons test the flags that the last Refresh left; capture goes
 * straight to Order, while sacrifice and release pass through Ask first. HeroStateView stands
 * apart and only puts labels to a state.
 */
#include "views/heroes/HeroView.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "definitions/HeroDefinitions.h"
#include "definitions/StoreDefinitions.h"
#include "engine/language/Format.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/StoreItems.h"
#include "enums/Strings.h"
#include "model/heroes/Captivity.h"
#include "model/heroes/ShameHeroDialogParameters.h"
#include "model/player/PlayerState.h"
#include "net/AckStatus.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "protocol/Heroes.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/RefusalMessage.h"
#include "ui/pages/TypePageParameters.h"
#include "views/heroes/HeroAvatarView.h"
#include "views/players/NameOfPlayer.h"

MEMBERS(HeroView, showsLocalHero, HeroLevel, NextHeroLevel, XPToNextHeroLevel, IsMaxHeroLevel,
        ProgressToNextHeroLevel, HeroState, IsCaptured, Fate, HeroAvatar, CaptiveCount,
        IsMyConqueror, IsMySubject, IsMyCaptive, LastStateChange, SacrificeTime, ResurrectionTime,
        CastleLevel, CapturableCastleLevel, CastleIsAtCapturableLevel,
        HaveSufficientPrisonCapacityToCapture, CanCaptureHero, CanSacrificeHero, CanShameHero,
        CanReleaseHero, NetworkBusy, ResurrectionCost, CaptureHero, SacrificeHero, ReleaseHero,
        OpenShameDialog, ResurrectHero, RenameHero, ShowSubjugationCamp)
MEMBERS(HeroStateView)

namespace {

constexpr double kSecondsBetweenLooks = 0.5;

bool Has(const std::vector<std::string>& ids, const std::string& id) {
  return std::ranges::count(ids, id) > 0;
}

std::string PlayerIdOf(const HeroInfo& hero) {
  return hero.HeroPlayer ? hero.HeroPlayer->PlayerId : "";
}

/// As far as it is known.
std::string FateOf(const HeroInfo& hero, bool isCaptured) {
  // Without a name the general text stands alone. Whoever is not captured is taken as fallen, so
  // the result means something only beside a matching state.
  const std::string who = NameOfPlayer(isCaptured ? hero.Conqueror : hero.Sacrificer);
  if (who.empty()) {
    return StringTable::GetString(isCaptured ? Strings::PRISON_TITLE : Strings::HERO_FALLEN);
  }
  return Format(
      StringTable::GetString(isCaptured ? Strings::ALLIANCE_HELD_BY : Strings::HERO_SACRIFICED_BY),
      who);
}

/// One thing at a time is done to a hero.
PlayerOrder DeedTo(const std::string& playerId) {
  // The capture request serves as the key for all three deeds. While a release of a player is
  // open, a capture or sacrifice of the same player finds this order open too, and NetworkBusy is
  // true for him.
  return PlayerOrder::Of<Server::RequestCaptureHero>(playerId);
}

/// After a lost line the player sees whom he holds.
template <class Request>
void Order(const Request& request) {
  const std::string id = request.playerId.value_or("");
  const auto order = DeedTo(id);
  const Ref<Player> player = PlayerState::GetPlayer(id, true);
  // An unknown player or a deed still under way ends it here, and nothing is sent.
  if (!player || order.IsOpen()) return;
  const auto held = [] {
    const Ref<HeroInfo> mine = PlayerState::me ? PlayerState::me->HeroInfo : nullptr;
    return mine ? std::vector{mine->Subjects, mine->Captives}
                : std::vector<std::vector<std::string>>();
  };
  // The lists are copied before the request leaves and compared later. Captives going from {a} to
  // {a, b} counts as done, and so does an id that moves from Captives to Subjects, because the two
  // lists stay apart.
  const auto isDone = [held, before = held()] { return held() != before; };
  GameServer4X::Send(request,
                     order.UntilAnswered(*player, RefusalMessage::Unless({kNoOwner, isDone})));
}

/// Sends it once the player has said that he means it.
template <class Request>
void Ask(const Request& request, Strings title, Strings question, Strings deed) {
  // The action holds its own copy of the request, since it runs after this call has returned.
  // Order looks for an open deed only then, so one begun while the question stood makes the
  // confirmation do nothing.
  ConfirmationDialog::ShowConfirm(
      {.headingText = title,
       .infoText = {question, {NameOfPlayer(request.playerId.value_or(""))}},
       .okAction = {kNoOwner, [request] { Order(request); }},
       .okText = deed,
       .cancelText = Strings::BUTTON_KEEP});
}

}  // namespace

void HeroView::OnEnable() {
  ItemView::OnEnable();
  Listen(PlayerState::_onPlayersUpdated, &HeroView::Refresh);
  Listen(PlayerState::_onUpdateMe, &HeroView::Refresh);
  Listen(PlayerOrder::Changed, &HeroView::Refresh);
  StartTask(FollowTime());
}

Task HeroView::FollowTime() {
  while (true) {
    // The wait comes first, so this loop does its first Refresh half a second after OnEnable. It
    // picks up what changes without any of the events listened to there.
    co_await Seconds(kSecondsBetweenLooks);
    Refresh();
  }
}

/// Each update of a player brings his hero a new one.
void HeroView::TakePresentRecord() {
  if (showsLocalHero && PlayerState::me) SetItem(PlayerState::me->HeroInfo);
  // From the old record to its player, and from him to the record he has now. If he has none at
  // the moment, the former item stays.
  if (Item() && Item()->HeroPlayer && Item()->HeroPlayer->HeroInfo) {
    SetItem(Item()->HeroPlayer->HeroInfo);
  }
}

void HeroView::Refresh() {
  TakePresentRecord();
  ItemView::Refresh();
  // The local player's hero must be known too: until then even a given item is shown as nobody,
  // whose empty record spares the lines below their null checks.
  const bool isKnown = Item() && PlayerState::me && PlayerState::me->HeroInfo;
  const HeroInfo nobody(nullptr, nullptr);
  const HeroInfo& hero = isKnown ? *Item() : nobody;
  HeroLevel = hero.HeroLevel;
  NextHeroLevel = hero.NextHeroLevel;
  IsMaxHeroLevel = hero.IsMaxHeroLevel;
  ProgressToNextHeroLevel = hero.ProgressToNextHeroLevel();
  XPToNextHeroLevel = hero.XPToNextHeroLevel();
  ShowRelations(hero);
  ShowDeeds(hero);
  const Ref<HeroAvatarDefinition> avatar = GameDefinitions::HeroAvatars[hero.HeroAvatar];
  HeroAvatar = avatar;
  // Without a definition the former pictures stay.
  if (avatar) PopulateImages(HeroAvatarView::PicturesOf(*avatar, HeroState));
}

void HeroView::ShowRelations(const HeroInfo& hero) {
  const std::string id = PlayerIdOf(hero);
  const Ref<HeroInfo> mine = PlayerState::me ? PlayerState::me->HeroInfo : nullptr;
  IsMyCaptive = mine && Has(mine->Captives, id);
  // The player's own list outweighs the hero's record: one whose record says Free, but whose id is
  // in mine->Captives, is shown as Captured.
  HeroState = IsMyCaptive ? HeroStates::Captured : hero.HeroState;
  IsCaptured = HeroState == HeroStates::Captured;
  Fate = FateOf(hero, IsCaptured);
  CaptiveCount = int(hero.Captives.size());
  // A hero without a player has an empty id, which would otherwise match an empty Conqueror.
  IsMyConqueror = mine && !id.empty() && mine->Conqueror == id;
  IsMySubject = Captivity::IsMySubject(hero);
}

void HeroView::ShowDeeds(const HeroInfo& hero) {
  LastStateChange = hero.LastStateChange;
  SacrificeTime = Captivity::SacrificeTime(hero);
  const Ref<HeroLevelDefinition> level = GameDefinitions::HeroLevels[hero.HeroLevel];
  // With 90 minutes for his level, a hero whose state changed at 10:00 has 11:30 here. Without a
  // level definition it is the time of the change itself.
  ResurrectionTime =
      hero.LastStateChange + TimeSpan::FromMinutes(level ? level->resurrectionTimeMinutes : 0);
  CastleLevel = hero.CastleLevel;
  CapturableCastleLevel =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::MinimumCastleCaptureLevel);
  CastleIsAtCapturableLevel = Captivity::CastleIsAtCapturableLevel(hero);
  HaveSufficientPrisonCapacityToCapture = Captivity::PrisonHasSpace();
  CanCaptureHero = Captivity::CanCapture(hero);
  CanSacrificeHero = CanShameHero = Captivity::CanSacrifice(hero);
  // Set by ShowRelations, which therefore has to run first.
  CanReleaseHero = *IsMySubject;
  NetworkBusy = DeedTo(PlayerIdOf(hero)).IsOpen();
  const Ref<StoreItem> resurrection = GameDefinitions::StoreItems[StoreItems::ResurrectHero];
  ResurrectionCost = resurrection ? resurrection->Cost : ResourceAmount();
}

void HeroView::CaptureHero() {
  // The flag may be older than the click, but Order still drops the request if another deed to him
  // is open.
  if (!Item() || !CanCaptureHero) return;
  ::Order(Server::RequestCaptureHero{.playerId = PlayerIdOf(*Item())});
}

void HeroView::SacrificeHero() {
  if (!Item() || !CanSacrificeHero) return;
  Ask(Server::RequestSacrificeHero{.playerId = PlayerIdOf(*Item())},
      Strings::HERO_CAPTIVE_SACRIFICE_PROMPT_TITLE, Strings::HERO_CAPTIVE_SACRIFICE_PROMPT_BODY,
      Strings::BUTTON_SACRIFICE);
}

void HeroView::ReleaseHero() {
  if (!Item() || !CanReleaseHero) return;
  Ask(Server::RequestReleaseHero{.playerId = PlayerIdOf(*Item())},
      Strings::HERO_CAPTIVE_RELEASE_PROMPT_TITLE, Strings::HERO_CAPTIVE_RELEASE_PROMPT_BODY,
      Strings::BUTTON_RELEASE);
}

void HeroView::OpenShameDialog() {
  if (!Item()) return;
  const Ref<Player> player = PlayerState::GetPlayer(PlayerIdOf(*Item()), false);
  DialogSystem::ShowPage(
      {GuiPageIdentifier::s_dialog_shame_hero, ShameHeroDialogParameters{player}});
}

void HeroView::ResurrectHero() {
  // The item only has to exist; the request names no hero.
  if (Item()) PlayerState::Instance->RequestResurrectHero();
}

void HeroView::RenameHero() {
  // Takes the local player's name, whichever hero the view shows.
  if (!PlayerState::me) return;
  DialogSystem::ShowPage({GuiPageIdentifier::s_dialog_conqueror_rename,
                          StringPageParameters{PlayerState::me->OriginalName()}});
}

void HeroView::ShowSubjugationCamp() { Captivity::ShowSubjugationCamp(); }

void HeroStateView::Refresh() {
  ItemView::Refresh();
  // A HeroStates value cannot be null, so the item counts as valid when a definition is found for
  // it. Otherwise the former labels are not replaced.
  const Ref<HeroStateDefinition> state = GameDefinitions::HeroStates[Item()];
  ValidItemSet = bool(state);
  if (state) PopulateLabels(state->Labels);
}
