/*
 * Defines the callbacks through which other code questions or directs the tutorial, and the two
 * events that announce something by its name. They are static, so there is one set for the whole
 * program.
 */
#include "ui/pages/TutorialFacts.h"

TutorialFacts::Asked<bool()> TutorialFacts::BlocksInterface;
TutorialFacts::Asked<bool()> TutorialFacts::AwaitsPlayer;
TutorialFacts::Asked<bool()> TutorialFacts::InEnforcedFTUE;
TutorialFacts::Asked<bool(FTUETypes)> TutorialFacts::Start;
TutorialFacts::Asked<void(FTUETypes)> TutorialFacts::End;
TutorialFacts::Asked<void(const Ref<Quest>&)> TutorialFacts::AwaitElement;
TutorialFacts::Asked<bool(FTUETypes, FTUEPhaseTypes)> TutorialFacts::Resume;
TutorialFacts::Asked<void()> TutorialFacts::Leave;
Global<Event<const std::string&>> TutorialFacts::Happened;
Global<Event<const std::string&>> TutorialFacts::FTUETriggerEvent;
