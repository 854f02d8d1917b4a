/*
 * Registers the card lists and sorts the paged one by Monster's default parameters.
 */
#include "views/cards/CardLists.h"

#include "model/cards/Monster.h"
#include "model/cards/MonsterSortParams.h"

LIST(CardListView, CardView)
MEMBERS(CardDynamicListView, canConfigure)
MEMBERS(CardPageView, canConfigure)

void CardPageView::SortAllItems() { Monster::Sort(AllItems, {}); }
