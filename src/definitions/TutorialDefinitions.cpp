/*
 * Splits a tutorial's record into its phases, their commands and their travel times, all under the
 * phase type. GetTutorial goes the other way and searches the loaded tutorials for one that
 * contains a phase.
 */
#include "definitions/TutorialDefinitions.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "enums/FTUEPhaseTypes.h"
#include "enums/LabelTypes.h"
#include "texts/StringTable.h"

std::string FTUECommandDefinition::LocalisedString() const {
  const Strings* text = Labels.Find(LabelTypes::Name);
  return text ? StringTable::GetString(*text) : "";
}

FTUETutorialDefinition::FTUETutorialDefinition(Server::FTUETutorialDefinition record)
    : Definition(std::move(record)) {
  for (const Server::FTUEPhaseDefinition& phase : phases) {
    Phases.push_back(phase.type);
    Commands.Set(phase.type, definitions::MakeAll<FTUECommandDefinition>(phase.commands));
    // A duration of 0 or less gets no entry, so a phase without its own time can be told from one
    // that has it.
    if (phase.squadTravelDurationSeconds > 0) {
      PhaseSquadTravelDurationSeconds.Set(phase.type, phase.squadTravelDurationSeconds);
    }
  }
}

Ref<FTUETutorialDefinition> FTUETutorialDefinition::GetTutorial(FTUEPhaseTypes phase) {
  if (phase == FTUEPhaseTypes::None) return {};
  return GameDefinitions::FTUETutorialDefinitions.FindValue([&](const auto& tutorial) {
    return std::find(tutorial->Phases.begin(), tutorial->Phases.end(), phase) !=
           tutorial->Phases.end();
  });
}
