#include "engine/objects/Members.h"
#include "net/GameServer4X.h"
#include "protocol/Cards.h"
#include "store/CardDrawRevealOverlay.h"
#include "tutorial/FTUEManager.h"

namespace {

/// Has the overlay of drawn cards show those that the player owns.
class FTUECardInventory : public Component {
 public:
  Handle<CardDrawRevealOverlay> inventoryPage;
  bool stepPhaseWhenCardsAvailable = false;  ///< the phase's commands begin anew with it
  bool OnlyShowNewCards = false;

 protected:
  void OnEnable() override {
    if (OnlyShowNewCards && inventoryPage) inventoryPage->FilterCardsByNew();
    if (stepPhaseWhenCardsAvailable) FTUEManager::Instance->ResetCurrentPhaseStep();
    GameServer4X::Send(Server::RequestInventory());
    if (inventoryPage && stepPhaseWhenCardsAvailable) StartTask(CountStep());
  }

 private:
  Task CountStep() {
    co_await Until([this] { return *inventoryPage->CardsLoaded; });
    FTUEManager::Instance->IncrementCurrentPhaseStep(Name());
  }
};
MEMBERS(FTUECardInventory, inventoryPage, stepPhaseWhenCardsAvailable, OnlyShowNewCards)

}  // namespace
