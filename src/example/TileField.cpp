/*
 * Clones a template for each letter that has a kind and leaves a gap for the others.
 */
#include "example/TileField.h"

#include "engine/objects/Members.h"

MEMBERS(TileField, kinds, rows, spacing)
MEMBERS(TileField::Kind, letter, tile)

void TileField::OnCreate() {
  for (std::size_t row = 0; row < rows.size(); ++row) {
    for (std::size_t column = 0; column < rows[row].size(); ++column) {
      auto kind = std::find_if(kinds.begin(), kinds.end(), [&](const Kind& k) {
        return k.letter == std::string_view(&rows[row][column], 1);
      });
      if (kind == kinds.end()) continue;
      SceneObject& tile = SceneObject::Clone(*kind->tile, GetTransform());
      // The row count centres the columns too, so rows should be as long as there are rows. With
      // three, the first tile lies at x = -spacing, z = +spacing.
      float fromMiddle = float(rows.size() - 1) / 2;
      tile.GetTransform().SetLocalPosition(
          {(float(column) - fromMiddle) * spacing, 0, (fromMiddle - float(row)) * spacing});
    }
  }
}
