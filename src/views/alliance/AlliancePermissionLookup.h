#pragma once

#include "core/DictionaryWithNew.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

enum class AlliancePermissions : std::int32_t;

/// Up to which rank members may do something, for binders.
class AlliancePermissionLookup : public Component {
 public:
  /// Whoever has it may give ranks at all.
  static const AlliancePermissions LowestAssignableRankKey;

  DictionaryWithNew<AlliancePermissions, Bindable<int>> RankRequired;

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};
