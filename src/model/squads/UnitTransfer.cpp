/*
 * Keeps the pair of bases for a squad exchange and lets two squads change places. Refresh fetches
 * the bases from BaseState anew and rebuilds OtherBases; Choose, Step and ToBaseIndex then work on
 * that list, so it has to run after each change of the bases. A swap is first judged by BaseState,
 * and only a valid one goes on to SquadState as a request.
 */
#include "model/squads/UnitTransfer.h"

#include "enums/SquadStates.h"
#include "model/bases/BaseState.h"
#include "model/squads/SquadState.h"
#include "ui/pages/GeneralInfoDialog.h"

namespace {

using Result = BaseState::SquadSwapResult;

Result TrySwap(const Squad& one, const Squad& other) {
  const auto placeOf = [](const Squad& squad) {
    return BaseState::SquadPlace{squad.SquadId, squad.BaseId, squad.State == SquadStates::Idle};
  };
  return BaseState::Instance->IsValidSwap(placeOf(one), placeOf(other));
}

Strings Explain(Result refusal) {
  switch (refusal) {
    case Result::Squad1NotIdle:
    case Result::Squad2NotIdle:
      return Strings::SQUAD_SWAP_ILLEGAL_NOT_IDLE_BODY;
    case Result::Base1TroopsExceedMax:
    case Result::Base2TroopsExceedMax:
      return Strings::SQUAD_SWAP_ILLEGAL_TROOPS_EXCEED_MAX_BODY;
    // Also takes Success, which SwapSquads never passes in.
    default:
      return Strings::SQUAD_SWAP_ILLEGAL_NO_BASE_BODY;
  }
}

}  // namespace

void UnitTransfer::Refresh() {
  const BaseState& bases = *BaseState::Instance;
  // The lookup can come back empty, so FromBase is tested again before it is used.
  if (FromBase) FromBase = bases.GetBase(FromBase->ServerId);
  if (FromBase && !FromBase->CanTransferSquads()) FromBase = {};
  // Emptied first, so that without a FromBase there is no ToBase either.
  OtherBases.clear();
  if (FromBase) {
    OtherBases = bases.GetBases([&](const Base& base) {
      return base.CanHoldSquads() && base.CanTransferSquads() &&
             base.ServerId != FromBase->ServerId;
    });
  }
  // Matched by id, since the list was just rebuilt. ToBase then takes the list's own entry, which
  // is what ToBaseIndex searches for.
  const auto chosen = std::ranges::find_if(
      OtherBases, [&](const auto& base) { return ToBase && base->ServerId == ToBase->ServerId; });
  if (chosen != OtherBases.end()) {
    ToBase = *chosen;
  } else {
    ToBase = OtherBases.empty() ? nullptr : OtherBases.front();
  }
}

void UnitTransfer::Choose(int index) {
  // Counts from 0, unlike ToBaseIndex. An index outside the list leaves the choice as it is.
  if (index >= 0 && index < int(OtherBases.size())) ToBase = OtherBases[std::size_t(index)];
}

void UnitTransfer::Step(int by) {
  const int count = int(OtherBases.size());
  // The remainder of a negative number is negative in C++, hence the second addition. With 3
  // bases, one step back from the first gives -1, then 2, the last.
  if (count > 0) Choose(((ToBaseIndex() - 1 + by) % count + count) % count);
}

int UnitTransfer::ToBaseIndex() const {
  const auto chosen = std::ranges::find(OtherBases, ToBase);
  return chosen == OtherBases.end() ? 0 : int(chosen - OtherBases.begin()) + 1;
}

bool UnitTransfer::IsValidSwap(const Squad& one, const Squad& other) {
  return one.SquadId != other.SquadId && TrySwap(one, other) == Result::Success;
}

bool UnitTransfer::SwapSquads(const Ref<Squad>& one, const Ref<Squad>& other) {
  // The same squad twice is refused without a dialog.
  if (one->SquadId == other->SquadId) return false;
  const Result result = TrySwap(*one, *other);
  if (result == Result::Success) {
    SquadState::Instance->RequestSwapSquads(*one, *other);
  } else {
    GeneralInfoDialog::ShowAtOnce({Strings::SQUAD_SWAP_ILLEGAL_HEADER, Explain(result)});
  }
  // True means that the request was handed over, not that the server has agreed.
  return result == Result::Success;
}
