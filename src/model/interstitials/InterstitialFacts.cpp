/*
 * Defines the two global callbacks that link callers to the pop-up manager.
 */
#include "model/interstitials/InterstitialFacts.h"

Global<Callback<bool(InterstitialTypes)>> InterstitialFacts::Show;
Global<Callback<Ref<Interstitial>()>> InterstitialFacts::Current;
