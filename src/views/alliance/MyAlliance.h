#pragma once

#include "engine/values/Ref.h"

class AllianceData;

/// The one that the local player is a member of; null without one.
Ref<AllianceData> MyAlliance();
