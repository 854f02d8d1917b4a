/*
 * Sets up the manager whose instance CardView uses as its queue.
 */
#include "views/cards/CardViewManager.h"

MEMBERS(CardViewManager)
