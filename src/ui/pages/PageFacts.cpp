/*
 * Holds the callback by which pages learn whether the tutorial blocks them.
 */
#include "ui/pages/PageFacts.h"

Global<Callback<bool()>> PageFacts::TutorialBlocksInterface;
