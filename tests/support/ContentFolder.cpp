/*
 * Hands out CONTENT_FOLDER as a path through a single function.
 */
#include "support/ContentFolder.h"

std::filesystem::path ContentFolder() { return CONTENT_FOLDER; }
