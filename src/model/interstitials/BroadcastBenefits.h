#pragma once

#include <vector>

#include "engine/values/Ref.h"

struct Benefit;
struct BroadcastDefinition;

/// What the announcement promises: its resources, those of the bundle that it names, and whatever
/// else has an icon and words.
std::vector<Ref<Benefit>> BenefitsOf(const BroadcastDefinition& announcement);
