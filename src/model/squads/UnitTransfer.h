#pragma once

#include <vector>

#include "engine/values/Ref.h"

class Base;
class Squad;

/// For s_menu_unit_transfer: the base whose squads the player wants to exchange.
struct UnitTransferMenuParameters {
  Ref<Base> squadBase;
  bool operator==(const UnitTransferMenuParameters&) const = default;
};

/// Two of the player's bases, whose squads may change places.
class UnitTransfer {
 public:
  explicit UnitTransfer(const Ref<Base>& from) : FromBase(from) { Refresh(); }

  Ref<Base> FromBase;  // none once it can't take part any more, an ark that has left for example
  Ref<Base> ToBase;    // none where there is no other
  std::vector<Ref<Base>> OtherBases;

  /// After the bases have changed. Keeps the chosen one, if it is still there.
  void Refresh();
  void Choose(int index);
  /// The one so many places on; the last one is followed by the first.
  void Step(int by);
  /// Counted from 1; 0 for none.
  int ToBaseIndex() const;

  static bool IsValidSwap(const Squad& one, const Squad& other);
  /// Asks for it, or tells the player why it can't be.
  static bool SwapSquads(const Ref<Squad>& one, const Ref<Squad>& other);
};
