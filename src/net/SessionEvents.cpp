#include "net/SessionEvents.h"

Global<Event<>> SessionEvents::_onGameEntered;
Global<Event<>> SessionEvents::_onShutdown;
Global<std::optional<ConnectionErrors>> SessionEvents::LoginProblem;
Global<Event<>> SessionEvents::_onApplicationResume;
