#pragma once

#include <optional>

#include "engine/math/Vector2.h"
#include "texts/OptionallyLocalisedString.h"

enum class ArkStates : std::int32_t;
enum class SquadStates : std::int32_t;
namespace Server {
struct Task;
}

/// What lists say of arks and squads.
namespace LocalisationUtils {

/// What it does, and where: on a task the place that matters to the player, else the present one.
/// Just what it does where there is no place to name.
OptionallyLocalisedString LocaliseArkState(ArkStates state, std::optional<Vector2> location = {},
                                           const Server::Task* task = nullptr);
OptionallyLocalisedString LocaliseSquadState(SquadStates state,
                                             std::optional<Vector2> location = {},
                                             const Server::Task* task = nullptr);

}  // namespace LocalisationUtils
