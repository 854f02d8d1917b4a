/*
 * Turns a cell into text, {3, -7} into [3,-7].
 */
#include "model/map/IntVector2.h"

#include "engine/language/Format.h"

std::string ToText(IntVector2 cell) { return Format("[{0},{1}]", cell.x, cell.y); }
