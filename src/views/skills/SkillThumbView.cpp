/*
 * Registers the thumb views, which behave as their base classes do.
 */
#include "views/skills/SkillThumbView.h"

#include "engine/assets/Sprite.h"
#include "enums/ColourTypes.h"

MEMBERS(SkillThumbView)
MEMBERS(SkillThumbListView)
