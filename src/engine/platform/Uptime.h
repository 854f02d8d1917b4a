#pragma once

#include "engine/language/TimeSpan.h"

/// How long ago the device was started, with the time that it slept. Nobody can set this clock.
TimeSpan Uptime();
