#pragma once

#include "assets/BindableAsset.h"
#include "core/DictionaryWithNew.h"
#include "definitions/Definition.h"

class Sprite;

/// What views publish for their widgets, by key: an entry that a widget asks for before anybody has
/// filled it is made then.
using LabelCells = DictionaryWithNew<LabelTypes, Bindable<std::string>>;
using FlagCells = DictionaryWithNew<FlagTypes, Bindable<bool>>;
using StatCells = DictionaryWithNew<Stats, Bindable<float>>;
using ImageCells = DictionaryWithNew<ImageTypes, BindableAsset<Sprite>>;

/// Fill the cells of views from definitions and models. Keys that the source lacks keep their
/// values: ClearValues comes first where all must be new.
namespace BindingUtils {

template <class Cells, class Source>
void Populate(Cells& cells, const Source& source) {
  for (const auto& [key, value] : source) cells[key] = value;
}

/// The game's texts; that of Strings::NONE for those it lacks.
void PopulateStrings(LabelCells& cells, const LabelMap& texts);
/// The pictures of these ids, or the default one. What shows already is not loaded again.
void PopulateImages(ImageCells& cells, const ImageMap& ids);

template <class Cells>
void ClearValues(Cells& cells) {
  for (auto& entry : cells) {
    using Value = typename std::remove_cvref_t<decltype(entry.value)>::CellValue;
    entry.value = Value();
  }
}

}  // namespace BindingUtils
