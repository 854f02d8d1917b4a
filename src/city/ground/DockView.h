#pragma once

#include "core/DictionaryWithNew.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/values/Ref.h"

enum class ArkSizes : std::int32_t;

/// On the dock: the ark that belongs to it, as the template shows it. Until the server has told of
/// one, nothing changes.
class DockView : public Component {
 public:
  DictionaryWithNew<ArkSizes, Bindable<bool>> Docked;  // the one that lies there, by its size
  Bindable<bool> IsUpgrading;

 protected:
  void OnEnable() override;

 private:
  void Refresh();
};
