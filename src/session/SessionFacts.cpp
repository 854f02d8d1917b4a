#include "session/SessionFacts.h"

#include "net/ServerConnection.h"

SessionFacts::Asked<Handle<ServerConnection>()> SessionFacts::ChatConnection;
SessionFacts::Asked<void()> SessionFacts::ClearChatState;
SessionFacts::Asked<bool(FTUETypes, FTUEPhaseTypes)> SessionFacts::StartTutorial;
SessionFacts::Asked<bool()> SessionFacts::TutorialRuns;
SessionFacts::Asked<void()> SessionFacts::LeaveTutorial;
SessionFacts::Asked<void()> SessionFacts::ReRequestVisibleArea;
