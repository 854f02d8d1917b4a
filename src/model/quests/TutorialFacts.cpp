/*
 * Holds the global callbacks that link quests to their tutorials.
 */
#include "model/quests/TutorialFacts.h"

Global<Callback<bool(FTUETypes)>> TutorialFacts::Start;
Global<Callback<void(FTUETypes)>> TutorialFacts::End;
Global<Callback<void(const Ref<Quest>&)>> TutorialFacts::AwaitElement;
