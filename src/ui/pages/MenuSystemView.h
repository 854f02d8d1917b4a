/*
 * Declares a component that holds the open menu page's identifier as a bindable value, written by
 * its private method.
 */
#pragma once

#include <cstdint>

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

enum class GuiPageIdentifier : std::int32_t;

/// Shows binders which menu page is open.
class MenuSystemView : public Component {
 public:
  Bindable<GuiPageIdentifier> ActivePage;

 protected:
  void OnEnable() override;

 private:
  void Refresh(GuiPageIdentifier page) { ActivePage = page; }
};
