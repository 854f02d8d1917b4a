/*
 * Puts one or two confirmation dialogs before a sacrifice and reports the souls gained afterwards.
 * The dialogs are chained by callbacks: OK in the first runs a step that either asks about
 * favourites or goes straight to the caller's callback. Nothing is sacrificed here; that is left
 * to the callback.
 */
#include "views/cards/SacrificeQuestion.h"

#include "definitions/GameDefinitions.h"
#include "enums/GlobalSettings.h"
#include "enums/LabelTypes.h"
#include "enums/Resources.h"
#include "model/cards/Card.h"
#include "model/cards/Synthesis.h"
#include "model/notifications/ToastSystem.h"
#include "texts/StringTable.h"
#include "ui/pages/ConfirmationDialog.h"

namespace {

// Cards named A and B give "A, B"; no cards give an empty string.
std::string NamesOf(const std::vector<Ref<Card>>& cards) {
  std::string names;
  for (const Ref<Card>& card : cards) {
    names += (names.empty() ? "" : ", ") + StringTable::GetString(card->Labels[LabelTypes::Name]);
  }
  return names;
}

void Ask(const OptionallyLocalisedString& question, const Callback<void()>& confirmed) {
  ConfirmationDialog::ShowConfirm({.headingText = Strings::SACRIFICE_WARNING_TITLE,
                                   .infoText = question,
                                   .okAction = confirmed,
                                   .okText = Strings::BUTTON_SACRIFICE,
                                   .cancelText = Strings::BUTTON_KEEP});
}

}  // namespace

void AskToSacrifice(const std::vector<Ref<Card>>& cards, const Callback<void()>& confirmed) {
  std::vector<Ref<Card>> favourites = cards;
  std::erase_if(favourites, [](const Ref<Card>& card) { return !card->IsFavourite; });
  // Captures copies, since OK may come after AskToSacrifice has returned and the caller's vector
  // is gone.
  const Callback<void()> aboutFavourites{
      kNoOwner, [favourites, confirmed] {
        if (favourites.empty()) return confirmed();
        Ask({Strings::SACRIFICE_WARNING_FAVOURITE, {NamesOf(favourites)}}, confirmed);
      }};
  const int many =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::SacrificeLargeNumberThreshold);
  // With a threshold of 10, nine cards are listed by name, while ten are only counted.
  if (int(cards.size()) < many) {
    Ask({Strings::SACRIFICE_WARNING_DESC, {NamesOf(cards)}}, aboutFavourites);
  } else {
    Ask({Strings::SACRIFICE_WARNING_A_LOT_DESC, {std::to_string(cards.size())}}, aboutFavourites);
  }
}

void TellGainedSouls(const std::vector<Ref<Card>>& cards) {
  int souls = 0;
  for (const Ref<Card>& card : cards) souls += Synthesis::SoulsFor(*card);
  // Queued even when the sum is 0.
  ToastSystem::QueueToast(
      {.Title = Strings::FUSION_SOULS, .Resources = {{Resources::Souls, souls}}});
}
