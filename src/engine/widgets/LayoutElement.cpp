/*
 * Enters itself in its rectangle's roles while it is enabled, and marks the parent's layout as
 * changed whenever it comes, goes or has a setting changed.
 */
#include "engine/widgets/LayoutElement.h"

#include "engine/objects/Members.h"
#include "engine/widgets/LayoutGroup.h"

MEMBERS(LayoutElement, preferredWidth, preferredHeight, share, givesWay, ignoresLayout)

void LayoutElement::OnEnable() {
  RectTransform::Of(*this).roles.element = this;
  LayoutGroup::MarkWish(RectTransform::Of(*this));
}

void LayoutElement::OnDisable() {
  RectTransform::Of(*this).roles.element = nullptr;
  LayoutGroup::MarkWish(RectTransform::Of(*this));
}

void LayoutElement::OnChanged(const void*) { LayoutGroup::MarkWish(RectTransform::Of(*this)); }
