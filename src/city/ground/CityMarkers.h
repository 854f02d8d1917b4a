#pragma once

#include "engine/objects/Component.h"

/// On what stands in a slot: where its level, lock and alerts float. The last one below the slot
/// counts, that of a site before that of its building.
class CityBuildingUIRootNode : public Component {};

/// On what stands in a slot: what the camera looks at when it is selected. Otherwise that is the
/// middle of the slot.
class CityBuildingCameraRootNode : public Component {};

/// Below that: a closer look at the building. Its depth shifts the range of the zoom.
class CityBuildingSelectionCameraNode : public Component {};
