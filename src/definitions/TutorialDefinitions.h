#pragma once

#include "definitions/Definition.h"
#include "engine/values/Ref.h"
#include "protocol/TutorialDefinitions.h"

/// One step of a tutorial.
struct FTUECommandDefinition : Definition<Server::FTUECommandDefinition> {
  using Definition::Definition;
  /// Empty where it has no text. Definitions may be there before the texts are.
  std::string LocalisedString() const;
};

struct FTUETutorialDefinition : Definition<Server::FTUETutorialDefinition> {
  explicit(false) FTUETutorialDefinition(Server::FTUETutorialDefinition record);

  std::vector<FTUEPhaseTypes> Phases;  // in playing order
  /// How long squads travel during a phase, where it says so.
  DictionaryWithDefault<FTUEPhaseTypes, float> PhaseSquadTravelDurationSeconds;
  DictionaryWithDefault<FTUEPhaseTypes, std::vector<FTUECommandDefinition>> Commands;

  /// The first tutorial that has the phase; empty for None and for a phase of no tutorial.
  static Ref<FTUETutorialDefinition> GetTutorial(FTUEPhaseTypes phase);
};

struct DialogDataDefinition : Definition<Server::DialogDataDefinition> {
  using Definition::Definition;
};
struct FTUEDialogDefinition : Definition<Server::FTUEDialogDefinition> {
  explicit(false) FTUEDialogDefinition(Server::FTUEDialogDefinition record)
      : Definition(std::move(record)),
        Data(definitions::MakeAll<DialogDataDefinition>(std::move(data))) {}
  std::vector<DialogDataDefinition> Data;  // its pages
};
