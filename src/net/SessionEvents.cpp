#include "net/SessionEvents.h"

Global<Event<>> SessionEvents::_onGameEntered;
Global<Event<>> SessionEvents::_onShutdown;
Global<Event<>> SessionEvents::_onApplicationResume;
