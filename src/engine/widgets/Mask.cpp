/*
 * Stands in its rectangle's roles as the mask while it is enabled.
 */
#include "engine/widgets/Mask.h"

#include "engine/objects/Members.h"

MEMBERS(Mask)

void Mask::OnEnable() { RectTransform::Of(*this).roles.mask = this; }
void Mask::OnDisable() { RectTransform::Of(*this).roles.mask = nullptr; }
