/*
 * Copies texts and pictures into a view's cells by key, looking up each text in the string table
 * and leaving cells alone that already have their picture.
 */
#include "ui/binding/BindingUtils.h"

#include "engine/assets/Sprite.h"
#include "enums/Strings.h"
#include "texts/StringTable.h"

void BindingUtils::PopulateStrings(LabelCells& cells, const LabelMap& texts) {
  for (const auto& [type, text] : texts) {
    cells[type] = StringTable::GetStringWithDefault(text, Strings::NONE);
  }
}

void BindingUtils::PopulateImages(ImageCells& cells, const ImageMap& ids) {
  for (const auto& [type, id] : ids) {
    BindableAsset<Sprite>& cell = cells[type];
    if (cell.IsNull() || cell.GetCRC() != id) cell.SetCRC(id, CRCUtils::DefaultSprite);
  }
}
