/*
 * Works out what one column of a research tree shows: a node for each of three rows, the line
 * pieces toward the next column, and what that next column asks of the alliance. SetNodes first
 * places the nodes, then searches the definitions for those one tier further that need them. Each
 * such pair becomes a Connection, and from the collected connections it decides which pieces are
 * drawn and which are highlighted.
 */
#include "views/research/ResearchTreeTier.h"

#include <algorithm>

#include "definitions/GameDefinitions.h"
#include "engine/objects/Members.h"
#include "enums/EntityCategories.h"
#include "enums/PrerequisiteTypes.h"
#include "model/entities/EntityState.h"

MEMBERS(ResearchTreeTier, Nodes, Lines, LineHighlights, ShowLines, TierPrerequisites,
        ShowTierPrerequisites)
ENUM_MEMBERS(ResearchTreeTier::Rows, Bottom, Middle, Top)
ENUM_MEMBERS(ResearchTreeTier::LinePositions, BottomNear, MiddleNear, TopNear, BottomFar, MiddleFar,
             TopFar, BottomToMiddle, MiddleToTop)

namespace {

using Rows = ResearchTreeTier::Rows;
using Lines = ResearchTreeTier::LinePositions;

struct Connection {
  Rows from, to;
  bool met;

  // A line is put together from shared pieces. Bottom to Top uses BottomNear, BottomToMiddle,
  // MiddleToTop and TopFar; Middle to Middle uses just MiddleNear and MiddleFar, as touches is
  // false for equal rows. The subtraction needs the near and far pieces to be declared in the same
  // order as Rows: for Top, 3 - 1 equals TopFar - BottomFar, 5 - 3.
  bool Uses(Lines piece) const {
    const auto touches = [this](Rows row) { return from != to && (from == row || to == row); };
    switch (piece) {
      case Lines::BottomNear:
      case Lines::MiddleNear:
      case Lines::TopNear:
        return int(from) - int(Rows::Bottom) == int(piece) - int(Lines::BottomNear);
      case Lines::BottomFar:
      case Lines::MiddleFar:
      case Lines::TopFar:
        return int(to) - int(Rows::Bottom) == int(piece) - int(Lines::BottomFar);
      case Lines::BottomToMiddle:
        return touches(Rows::Bottom);
      case Lines::MiddleToTop:
        return touches(Rows::Top);
    }
    return false;
  }
};

// Alliance research is one single tree, so its researchCategory is not compared.
bool IsNextInTree(const EntityDefinition& node, const EntityDefinition& other) {
  return other.category == node.category && other.tier == node.tier + 1 &&
         (node.category == EntityCategories::AllianceResearch ||
          other.researchCategory == node.researchCategory);
}

/// What the first level of `other` asks of the node.
std::vector<Prerequisite> NeedsOf(const EntityDefinition& other, Entities node) {
  const Ref<EntityUpgradeDefinition> first = other.Upgrades[1];
  // An empty result, here or after the erasing, tells SetNodes that no line joins the two.
  if (!first) return {};
  std::vector<Prerequisite> needs = first->Prerequisites;
  std::erase_if(needs, [&](const Prerequisite& needed) {
    return needed.prerequisiteType != PrerequisiteTypes::EntityLevel || needed.entityType != node;
  });
  return needs;
}

// Adds at most one prerequisite of a type to the list: the first one found stands for the whole
// column. The node must have a first level, which SetNodes ensures by skipping those for which
// NeedsOf is empty.
void AddFirst(PrerequisiteTypes type, const EntityDefinition& node,
              std::vector<Prerequisite>& found) {
  const auto isOfType = [type](const Prerequisite& one) { return one.prerequisiteType == type; };
  if (std::ranges::any_of(found, isOfType)) return;
  const std::vector<Prerequisite>& needs = node.Upgrades[1]->Prerequisites;
  const auto first = std::ranges::find_if(needs, isOfType);
  if (first != needs.end()) found.push_back(*first);
}

}  // namespace

void ResearchTreeTier::SetNodes(const std::vector<Ref<Entity>>& nodes) {
  for (Rows row : {Rows::Bottom, Rows::Middle, Rows::Top}) {
    // If several nodes share a row, the first of them is shown.
    const auto node = std::ranges::find_if(
        nodes, [row](const Ref<Entity>& one) { return one->Definition()->row == int(row); });
    Nodes[row] = node == nodes.end() ? nullptr : *node;
  }

  std::vector<Connection> connections;
  std::vector<Prerequisite> monument, wisdom;
  for (const Ref<Entity>& entity : nodes) {
    const EntityDefinition& node = *entity->Definition();
    for (const auto& [type, other] : GameDefinitions::Entities) {
      if (!IsNextInTree(node, *other)) continue;
      const std::vector<Prerequisite> needs = NeedsOf(*other, node.type);
      if (needs.empty()) continue;
      connections.push_back(
          {Rows(node.row), Rows(other->row), EntityState::PrerequisitesMet(needs, false, true)});
      // A line may be drawn without adding to the prerequisites: going from allianceResearchTier 2
      // to 3 adds them, staying on 2 does not.
      if (other->allianceResearchTier != node.allianceResearchTier + 1) continue;
      AddFirst(PrerequisiteTypes::MonumentLevel, *other, monument);
      AddFirst(PrerequisiteTypes::Wisdom, *other, wisdom);
    }
  }
  // Two lists are kept until here so that the monument comes first, whichever was found earlier.
  monument.insert(monument.end(), wisdom.begin(), wisdom.end());
  // Has to be read before the move in the next line empties the list.
  ShowTierPrerequisites = !monument.empty();
  TierPrerequisites.SetListValue(std::move(monument));

  ShowLines = !connections.empty();
  for (int i = 0; i <= int(LinePositions::MiddleToTop); ++i) {
    const auto piece = LinePositions(i);
    const auto uses = [piece](const Connection& one) { return one.Uses(piece); };
    // Inside the class, Lines is the dictionary and hides the alias used above, hence
    // LinePositions for the enum here.
    Lines[piece] = std::ranges::any_of(connections, uses);
    // One unmet connection is enough to take the highlight from a piece. If Middle to Top is met
    // and Middle to Bottom is not, the shared MiddleNear loses it while MiddleToTop and TopFar
    // keep it.
    LineHighlights[piece] = std::ranges::none_of(
        connections, [&](const Connection& one) { return uses(one) && !one.met; });
  }
}
