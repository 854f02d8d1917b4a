/*
 * Shows the player's gifts page by page. Opening, turning the page and each change of GiftState
 * end in RepopulateContent, which works out all the bound values again from the sorted gifts.
 */
#include "events/gifts/GiftInboxPage.h"

#include <algorithm>

#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "model/gifts/GiftState.h"
#include "ui/widgets/SubPages.h"

MEMBERS(GiftInboxPage, giftsPerPage, tabs, CurrentPage, PageCount, Position, HasPages,
        CurrentPageGifts, ExpiredGiftsInInventory, NextPage, PreviousPage)

namespace {

enum class Tab { Items, Gifts };

}  // namespace

void GiftInboxPage::OnEnable() {
  ListenWhileOpen(GiftState::_onUpdateGiftState, &GiftInboxPage::RepopulateContent);
}

void GiftInboxPage::OnShow(const GuiPageParameters& parameters) {
  const auto* inbox = parameters.As<GiftInboxPageParameters>();
  // Without parameters the page opens on the items.
  tabs->Show(inbox && inbox->OpenGiftbox ? Tab::Gifts : Tab::Items);
  RepopulateContent();
}

void GiftInboxPage::NextPage() {
  CurrentPage = CurrentPage < PageCount ? CurrentPage + 1 : 1;
  RepopulateContent();
}

void GiftInboxPage::PreviousPage() {
  CurrentPage = CurrentPage > 1 ? CurrentPage - 1 : *PageCount;
  RepopulateContent();
}

void GiftInboxPage::RepopulateContent() {
  const std::vector<Ref<Gift>>& gifts = GiftState::Instance->SortedGifts;
  const int count = int(gifts.size()), perPage = std::max(giftsPerPage, 1);
  PageCount = std::max((count + perPage - 1) / perPage, 1);
  // Gifts may have gone since the last call, so the current page is brought back into range before
  // the slice is cut. With 45 gifts at 20 a page there are 3 pages, and the last runs from 40 up
  // to 45.
  CurrentPage = std::clamp(*CurrentPage, 1, *PageCount);
  Position = Format("{0} / {1}", *CurrentPage, *PageCount);
  HasPages = PageCount > 1;
  const int from = (CurrentPage - 1) * perPage, to = std::min(from + perPage, count);
  CurrentPageGifts = std::vector(gifts.begin() + from, gifts.begin() + to);
  // Looks through all gifts, not just those on the current page.
  ExpiredGiftsInInventory =
      std::ranges::any_of(gifts, [](const Ref<Gift>& gift) { return gift->HasExpired(); });
}
