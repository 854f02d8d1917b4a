#pragma once

#include "ui/pages/GuiPageParameters.h"

class Interstitial;
struct InterstitialDefinition;

/// What a pop-up's dialog is opened with.
GuiPageParameters ParametersOf(const Interstitial& interstitial,
                               const InterstitialDefinition& definition);
/// The client does not know the event that it is about, and may hear of it later.
bool LacksEvent(const Interstitial& interstitial);
/// It has nothing to tell any more: its reward was collected, its offer is over, its piece used up.
bool IsStale(const Interstitial& interstitial);
