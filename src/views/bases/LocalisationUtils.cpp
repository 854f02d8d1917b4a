/*
 * Puts into words what an ark or a squad is doing, and where. Both public functions take the place
 * from the task if there is one, chosen by state, and else the location they were given. Describe
 * then picks the label from the state's definition and adds the place. Arks get the player's city
 * by name, squads get coordinates.
 */
#include "views/bases/LocalisationUtils.h"

#include "definitions/GameDefinitions.h"
#include "definitions/MapDefinitions.h"
#include "enums/ArkStates.h"
#include "enums/LabelTypes.h"
#include "enums/SquadStates.h"
#include "model/player/PlayerState.h"
#include "protocol/Squads.h"
#include "texts/StringTable.h"
#include "ui/formatting/TextFormatting.h"

namespace {

using Place = std::optional<Vector2>;

Place StartOf(const Server::Task& task) {
  if (!task.startLocation) return {};
  return Vector2(task.startLocation->x, task.startLocation->y);
}
Place EndOf(const Server::Task& task) {
  if (!task.endLocation) return {};
  return Vector2(float(task.endLocation->x), float(task.endLocation->y));
}

// Deploying names where the task ends; Preparing, Routed and Returning name where it started.
// Other states give no place, and the caller's location does not step in for it.
Place PlaceOf(ArkStates state, const Server::Task& task) {
  using enum ArkStates;
  if (state == Deploying) return EndOf(task);
  return state == Preparing || state == Routed || state == Returning ? StartOf(task) : Place();
}
Place PlaceOf(SquadStates state, const Server::Task& task) {
  if (state == SquadStates::Deploying) return EndOf(task);
  return state == SquadStates::Returning ? StartOf(task) : Place();
}

template <class Definition>
OptionallyLocalisedString Describe(const Ref<Definition>& definition, const Place& place,
                                   std::string (*nameOf)(Vector2)) {
  // Without a definition the text is empty. The Description label needs a place to fill in, so
  // without one the State label is used.
  if (!definition) return {};
  const LabelMap& labels = definition->Labels;
  if (!place || !labels.ContainsKey(LabelTypes::Description)) return labels[LabelTypes::State];
  return {labels[LabelTypes::Description], {nameOf(*place)}};
}

std::string NameOf(Vector2 place) {
  // Before the player's own state is known, his city is shown by its coordinates, too.
  const bool isCity = PlayerState::me && PlayerState::me->CityLocation == place;
  return isCity ? StringTable::GetString(Strings::MENU_CITY)
                : TextFormatting::FormatLocation(place);
}

}  // namespace

OptionallyLocalisedString LocalisationUtils::LocaliseArkState(ArkStates state, Place location,
                                                              const Server::Task* task) {
  return Describe(GameDefinitions::ArkStateDefinitions[state],
                  task ? PlaceOf(state, *task) : location, &NameOf);
}

OptionallyLocalisedString LocalisationUtils::LocaliseSquadState(SquadStates state, Place location,
                                                                const Server::Task* task) {
  return Describe(GameDefinitions::SquadStateDefinitions[state],
                  task ? PlaceOf(state, *task) : location, &TextFormatting::FormatLocation);
}
