/*
 * Two ways to present bases: together in a list, or by stepping through them.
 */
#pragma once

#include "ui/lists/SelectorView.h"
#include "views/bases/BaseView.h"

class BaseListView : public DynamicListView<BaseView> {};

/// Steps through bases.
class BaseSelectorView : public SelectorView<Ref<Base>> {
 protected:
  std::string GetLabel(const Ref<Base>& base) const override;
};
