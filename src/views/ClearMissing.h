#pragma once

#include <type_traits>

/// Clears the cells of kinds that the source lacks: a reused view keeps nothing of its last item.
template <class Cells, class Source>
void ClearMissing(Cells& cells, const Source& source) {
  for (auto& entry : cells) {
    using Value = typename std::remove_cvref_t<decltype(entry.value)>::CellValue;
    if (!source.Find(entry.key)) entry.value = Value();
  }
}
