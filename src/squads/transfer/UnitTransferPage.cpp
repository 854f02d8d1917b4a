/*
 * Keeps two lists of squads, one for each base, and swaps a pair that the player touches one after
 * the other. The bases live in transfer_, which OnShow creates; Refresh has it brought up to date,
 * and Show copies it into the bindables and lists. Updates of bases and squads lead through
 * Refresh, so the lists follow the new state.
 */
#include "squads/transfer/UnitTransferPage.h"

#include "model/StateFacts.h"
#include "model/bases/BaseState.h"
#include "model/squads/SquadState.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(UnitTransferPage, fromSquads, toSquads, FromName, ToName, FromTroops, ToTroops, ToBaseIndex,
        OtherBasesCount, HasOtherBase, HasChoice, Chosen, NextBase, PreviousBase)

namespace {

std::vector<Ref<Squad>> SquadsOf(const Ref<Base>& base) {
  if (!base) return {};
  std::vector<Ref<Squad>> squads = SquadState::Instance->GetSquadsInBase(base->ServerId);
  std::erase_if(squads, [](const auto& squad) { return squad->IsForArena(); });
  return squads;
}

std::string TroopsOf(const Ref<Base>& base) {
  if (!base) return "";
  const StateFacts::Troops troops = base->GetTroops();
  // Troops in production count too: 300 and 20 more, with room for 500, give 320 / 500.
  return Format("{0:N0} / {1:N0}", troops.count + troops.inProduction, base->GetMaxTroops());
}

}  // namespace

void UnitTransferPage::OnEnable() {
  Listen(fromSquads->onSelect, &UnitTransferPage::Touch);
  Listen(toSquads->onSelect, &UnitTransferPage::Touch);
  ListenWhileOpen(BaseState::_onUpdateBaseStates, &UnitTransferPage::Refresh);
  ListenWhileOpen(SquadState::_onUpdateSquadStates, &UnitTransferPage::Refresh);
}

void UnitTransferPage::OnShow(const GuiPageParameters& parameters) {
  const auto* opened = parameters.As<UnitTransferMenuParameters>();
  // The other base chosen last time is carried over into the new transfer.
  const Ref<Base> before = transfer_ ? transfer_->ToBase : nullptr;
  transfer_.emplace(opened ? opened->squadBase : BaseState::Instance->City());
  if (before) transfer_->ToBase = before;
  Refresh();
}

void UnitTransferPage::Refresh() {
  transfer_->Refresh();
  // Show needs a FromBase, so the page goes back when there is none.
  if (!transfer_->FromBase) return MenuSystem::MoveToPreviousPage();
  Show();
}

void UnitTransferPage::Show() {
  const Ref<Squad> chosen = Chosen;
  // A squad that is gone or was replaced by a new object can't stay chosen.
  if (chosen && SquadState::Instance->Squads[chosen->SquadId] != chosen) Chosen = nullptr;
  const Ref<Base>&from = transfer_->FromBase, &to = transfer_->ToBase;
  FromName = from->GetName(false);
  ToName = to ? to->GetName(false) : "";
  FromTroops = TroopsOf(from);
  ToTroops = TroopsOf(to);
  ToBaseIndex = transfer_->ToBaseIndex();
  OtherBasesCount = int(transfer_->OtherBases.size());
  HasOtherBase = bool(to);
  HasChoice = OtherBasesCount > 1;
  fromSquads->SetItems(SquadsOf(from));
  toSquads->SetItems(SquadsOf(to));
}

void UnitTransferPage::Step(int by) {
  transfer_->Step(by);
  Chosen = nullptr;
  Show();
}

void UnitTransferPage::Touch(const Ref<Squad>& squad) {
  const Ref<Squad> first = Chosen;
  const bool isSecond = first && first->SquadId != squad->SquadId;
  // The second touch ends the choice in either case: on another squad it swaps, on the same one it
  // only takes the choice back.
  Chosen = first ? nullptr : squad;
  if (isSecond) UnitTransfer::SwapSquads(first, squad);
}
