#pragma once

#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Ref.h"

class Card;

/// Asks the player before these cards are gone for good, and once more where he has marked any as a
/// favourite.
void AskToSacrifice(const std::vector<Ref<Card>>& cards, const Callback<void()>& confirmed);

/// Once they are: the souls that the player has got for them.
void TellGainedSouls(const std::vector<Ref<Card>>& cards);
