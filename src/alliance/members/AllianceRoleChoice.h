#pragma once

#include "engine/objects/Component.h"
#include "engine/values/Handle.h"

class AllianceMemberView;
class DropDownBox;
enum class AllianceMemberLevels : std::int32_t;

/// Shows a member's role, and lets the player give him another of those that he may give.
class AllianceRoleChoice : public Component {
 public:
  Handle<AllianceMemberView> member;
  Handle<DropDownBox> roles;

 protected:
  void OnEnable() override;

 private:
  void ShowRoles();
  void Ask(AllianceMemberLevels role);
  void ShowCurrent();
};
