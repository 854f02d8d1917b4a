/*
 * Reads the stock of one resource anew at each update.
 */
#include "example/ResourceAmountView.h"

#include "engine/objects/Members.h"
#include "enums/Resources.h"
#include "model/player/PlayerState.h"

MEMBERS(ResourceAmountView, resource, Amount)

void ResourceAmountView::OnUpdate() { Amount = PlayerState::StockOf(resource); }
