#pragma once

#include "engine/values/Callback.h"
#include "engine/values/Global.h"
#include "engine/values/Ref.h"

class Interstitial;
enum class InterstitialTypes : std::int32_t;

/// What others ask of the manager that shows the server's pop-ups, and which fills it in.
struct InterstitialFacts {
  /// Shows the first of this type that waits, now; false where none does.
  static Global<Callback<bool(InterstitialTypes)>> Show;
  /// The one that is shown.
  static Global<Callback<Ref<Interstitial>()>> Current;
};
