#pragma once

#include "core/DictionaryWithNew.h"
#include "definitions/EntityDefinitions.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

class Entity;

/// A column of a research tree: its nodes, and the lines to those of the next column that need
/// them.
class ResearchTreeTier : public Component {
 public:
  enum class Rows { Bottom = 1, Middle, Top };
  /// The pieces that the lines are made of: from a node to the middle between the columns, from
  /// there to the next node, and up and down between them.
  enum class LinePositions {
    BottomNear,
    MiddleNear,
    TopNear,
    BottomFar,
    MiddleFar,
    TopFar,
    BottomToMiddle,
    MiddleToTop
  };

  DictionaryWithNew<Rows, Bindable<Ref<Entity>>> Nodes;  // none in an empty row
  DictionaryWithNew<LinePositions, Bindable<bool>> Lines;
  /// All that the piece stands for is reached.
  DictionaryWithNew<LinePositions, Bindable<bool>> LineHighlights;
  Bindable<bool> ShowLines;
  /// What the alliance needs for the next column: a monument of some level, and wisdom.
  Bindable<std::vector<Prerequisite>> TierPrerequisites;
  Bindable<bool> ShowTierPrerequisites;

  void SetNodes(const std::vector<Ref<Entity>>& nodes);
};
