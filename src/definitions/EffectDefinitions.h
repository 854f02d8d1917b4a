#pragma once

#include "definitions/Definition.h"
#include "definitions/ResourceAmount.h"
#include "protocol/EffectDefinitions.h"

/// One bonus or change that a level, a buff or a piece of equipment gives.
struct EffectDefinition : Definition<Server::EffectDefinition> {
  using Definition::Definition;
  EffectDefinition() : Definition({}) {}
  /// A line that names an amount of a resource.
  EffectDefinition(LabelMap labels, const ResourceAmount& amount);

  bool ReducedStrength = false;  // its tile has lost quality

  /// The same effect, be it of another strength or level.
  bool IsTheSameEffectType(const EffectDefinition& other) const;
  /// The place in lists: by the kind of effect; within one kind by resource or strength.
  static int Compare(const EffectDefinition& a, const EffectDefinition& b);

  friend bool operator==(const EffectDefinition& a, const EffectDefinition& b) {
    const Server::EffectDefinition &recordA = a, &recordB = b;
    return recordA == recordB && a.Labels == b.Labels && a.Images == b.Images &&
           a.ReducedStrength == b.ReducedStrength;
  }
};

struct EffectTypeDefinition : Definition<Server::EffectTypeDefinition> {
  using Definition::Definition;
};

/// Who may see one of the statistics of players.
struct StatDefinition : Definition<Server::StatDefinition> {
  using Definition::Definition;

  /// `viewer` is Player for the owner, Alliance for members of the owner's, Tharnum for all others.
  bool CanView(Privacy viewer) const;
  /// The server sends some of them to their owner without being asked.
  bool CanRequestFor(Privacy viewer) const;
};
