/*
 * Turns one of two kinds of news into the fields a dialog binds to, and leads the player on to a
 * profile or to the camp. OnShow picks the kind by the type of the parameters. ShowKind then
 * clears the former state and fills what both kinds share, so it has to run before ShowSubjugator
 * or ShowVassal adds the rest. These two also keep the ids on which the subjugator and vassal
 * buttons act later; with an empty id such a button does nothing.
 */
#include "heroes/news/HeroStateDialog.h"

#include "engine/assets/Sprite.h"
#include "engine/objects/Members.h"
#include "enums/GuiPageIdentifier.h"
#include "enums/InterstitialTypes.h"
#include "model/alliance/AllianceState.h"
#include "model/heroes/Captivity.h"
#include "model/heroes/HeroInfo.h"
#include "model/interstitials/InterstitialsDialogParameters.h"
#include "model/player/PlayerState.h"
#include "ui/pages/DialogSystem.h"
#include "views/interstitials/InterstitialButtons.h"

MEMBERS(HeroStateDialog, Type, Message, Labels, Images, IsSubjugationInterstitial,
        IsSubjugationSuccess, SubjugatorName, VassalName, HasSubjugator, HasHero, HeroInfo,
        AllianceData, HasAllianceData, ViewSubjugatorProfile, ViewVassalProfile,
        ViewAllianceProfile, ShowSubjugationCamp)

namespace {

using enum GuiPageIdentifier;

bool TellsOfSubjugation(InterstitialTypes type) {
  using enum InterstitialTypes;
  return type == AllianceSubjugated || type == SelfCanFree || type == AlliesCanFree ||
         type == PlayerSubjugated;
}

/// Heroes in news belong to nobody whom the client knows.
Ref<HeroInfo> HeroOf(const OptionalRecord<Server::HeroInfo>& record) {
  // An absent record becomes a null reference, which ShowHero turns into HasHero = false.
  return record ? New<HeroInfo>(&*record, nullptr) : nullptr;
}
Ref<AllianceData> AllianceOf(const OptionalRecord<Server::Alliance>& record) {
  return record ? New<AllianceData>(*record) : nullptr;
}

void CloseThis() {
  InterstitialInteraction::_onInterstitialInteraction();
  DialogSystem::ClosePages({s_dialog_hero_states});
}

}  // namespace

void HeroStateDialog::OnShow(const GuiPageParameters& parameters) {
  if (const auto* news = parameters.As<PlayerInterstitialsDialogParameters>()) {
    ShowKind(*news);
    Message = news->message.ToString();
    ShowSubjugator(news->subjugationData);
  } else if (const auto* success =
                 parameters.As<SubjugationSuccessInterstitialsDialogParameters>()) {
    ShowKind(*success);
    // This has to follow ShowKind, whose Clear() sets the flag to false.
    IsSubjugationSuccess = true;
    ShowVassal(success->subjugationSuccessData);
  }
}

/// Nothing of the news before stays.
void HeroStateDialog::Clear() {
  for (auto* text : {&Message, &SubjugatorName, &VassalName}) *text = "";
  // HeroInfo, AllianceData and HasAllianceData are not reset here, because ShowSubjugator and
  // ShowVassal both assign all three, with null and false where the news has no such record.
  IsSubjugationSuccess = HasSubjugator = isSubjugatorPlayer_ = HasHero = false;
  subjugatorId_.clear();
  vassalId_.clear();
  BindingUtils::ClearValues(Labels);
  BindingUtils::ClearValues(Images);
}

void HeroStateDialog::ShowKind(const InterstitialsDialogParameters& news) {
  Clear();
  Type = news.type;
  IsSubjugationInterstitial = TellsOfSubjugation(news.type);
  BindingUtils::PopulateStrings(Labels, news.labels);
  BindingUtils::PopulateImages(Images, news.images);
}

void HeroStateDialog::ShowHero(const Ref<::HeroInfo>& hero) {
  HeroInfo = hero;
  HasHero = bool(hero);
}

void HeroStateDialog::ShowSubjugator(const Server::SubjugationInterstitialData& data) {
  SubjugatorName = data.subjugatorName.value_or("");
  isSubjugatorPlayer_ = data.isPlayer;
  subjugatorId_ = data.subjugatorId.value_or("");
  // The flag follows the id and not the name: a subjugator who comes with a name but no id still
  // has his name shown, but there is no profile to open.
  HasSubjugator = !subjugatorId_.empty();
  ShowHero(HeroOf(data.heroInfo));
  AllianceData = AllianceOf(data.allianceInfo);
  HasAllianceData = bool(data.allianceInfo);
}

void HeroStateDialog::ShowVassal(const Server::SubjugationSuccessInterstitialData& data) {
  VassalName = data.vassalName.value_or("");
  vassalId_ = data.vassalId.value_or("");
  ShowHero(HeroOf(data.heroInfo));
  AllianceData = AllianceOf(data.allianceInfo);
  HasAllianceData = bool(data.allianceInfo);
}

void HeroStateDialog::ViewSubjugatorProfile() {
  if (subjugatorId_.empty()) return;
  // One field holds the id of either a player or an alliance, so this flag, stored together with
  // it, must decide which profile page the id is meant for.
  if (isSubjugatorPlayer_) {
    PlayerState::Instance->ShowPlayerProfile(subjugatorId_);
  } else {
    AllianceState::Instance->ShowAllianceProfilePage(subjugatorId_);
  }
  CloseThis();
}

void HeroStateDialog::ViewVassalProfile() {
  if (vassalId_.empty()) return;
  PlayerState::Instance->ShowPlayerProfile(vassalId_);
  CloseThis();
}

void HeroStateDialog::ViewAllianceProfile() {
  // The reference is null when the news carried no alliance, so it is tested before the id is read
  // through it.
  if (!*AllianceData || AllianceData->get()->AllianceId.empty()) return;
  AllianceState::Instance->ShowAllianceProfilePage(AllianceData->get()->AllianceId);
  CloseThis();
}

void HeroStateDialog::ShowSubjugationCamp() {
  CloseThis();
  Captivity::ShowSubjugationCamp();
}
