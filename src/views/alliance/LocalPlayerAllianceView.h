#pragma once

#include "core/DictionaryWithNew.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

class AllianceData;
class AllianceMember;
enum class AlliancePermissions : std::int32_t;

/// The local player's place in his alliance, for binders. While he is in none, only InAlliance is
/// up to date.
class LocalPlayerAllianceView : public Component {
 public:
  Bindable<bool> InAlliance;
  Bindable<Ref<::AllianceData>> AllianceData;
  Bindable<int> MemberRank;
  DictionaryWithNew<AlliancePermissions, Bindable<bool>> Permissions;

  void Refresh();

 protected:
  void OnEnable() override;
};
