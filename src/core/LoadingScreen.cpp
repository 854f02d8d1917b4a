/*
 * Starts Current with the do-nothing base object, so callers find a screen.
 */
#include "core/LoadingScreen.h"

Global<std::shared_ptr<LoadingScreen>> LoadingScreen::Current(std::make_shared<LoadingScreen>());
