// Cards turn over as if the player had drawn them.
#include "diagnostics/VNOutput.h"
#include "engine/language/CRCUtils.h"
#include "enums/FTUECommandTypes.h"
#include "enums/StoreBundles.h"
#include "model/cards/CardInventoryState.h"
#include "net/GameServer4X.h"
#include "protocol/Cards.h"
#include "store/CardDrawRevealOverlay.h"
#include "tutorial/FTUEGuidedPhase.h"
#include "tutorial/GuidedProcess.h"

namespace {

/// The tutorial goes on without what the server doesn't send.
Task WaitForCards(GuidedProcess& step, std::function<bool()> haveCome) {
  // The timer starts here, so time spent waiting for the scene element doesn't count towards it.
  const auto isOver = step.processor.Timer(GuidedProcess::kTimeoutDelay);
  co_await Until([&] { return haveCome() || isOver(); });
  // Asked again because the wait ends for either reason. A timeout is only logged, and the caller
  // carries on.
  if (!haveCome()) VNOutput::LogError("No cards have come to be drawn");
}

/// The player's new ones.
Task ShowInventoryAsCardDraw(GuidedProcess& step) {
  step.ReportElement();
  co_await step.WaitForSceneElement();
  const auto overlay = step.element->Get<CardDrawRevealOverlay>();
  // The filter is set before the inventory is requested, so it is in place when the cards come.
  if (overlay) overlay->FilterCardsByNew();
  GameServer4X::Send(Server::RequestInventory());
  // Without an overlay there is nothing to wait for, and the step ends at once.
  co_await WaitForCards(step, [&] { return !overlay || overlay->CardsLoaded; });
}

/// Those of a pack: "card_draw,StarterPack".
Task ShowStoreBundleAsCardDraw(GuidedProcess& step) {
  step.ReportElement();
  const std::vector<std::string> names = step.Names();
  // The first name is the element and the second the pack; with just one, the step ends without
  // waiting for anything.
  if (names.size() < 2) {
    VNOutput::LogError("No pack to draw cards of: " + step.instruction.sceneElementName);
    co_return;
  }
  co_await step.WaitForSceneElement(names[0]);
  // The pack's enum value is the checksum of its name, so the spelling must match exactly.
  const auto bundle = StoreBundles(CRCUtils::GenerateInt(names[1]));
  const auto& previews = CardInventoryState::Instance->CardBundlePreviews;
  // Previews that are already there are used without another request.
  if (!previews.ContainsKey(bundle)) CardInventoryState::Instance->RequestCardPreviews(bundle);
  co_await WaitForCards(step, [&] { return previews.ContainsKey(bundle); });
  const auto overlay = step.element->Get<CardDrawRevealOverlay>();
  // Checked again, since the wait may have ended by timeout without previews.
  if (overlay && previews.ContainsKey(bundle)) overlay->FilterCards(previews[bundle]);
}

const GuidedSteps kSteps{{FTUECommandTypes::ShowInventoryAsCardDraw, ShowInventoryAsCardDraw},
                         {FTUECommandTypes::ShowStoreBundleAsCardDraw, ShowStoreBundleAsCardDraw}};

}  // namespace
