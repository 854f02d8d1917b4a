/*
 * Keeps a tabbed market page up to date. Opening the page or changing a tab or filter goes through
 * SetPage and OpenPage to UpdateTab, which either asks the server for auctions or pages through
 * the player's own cards locally. A request is answered in two parts, an acknowledgement that
 * moves the state of answer and a separate result message, and ShowResult draws only once both are
 * there. It then starts a timer that leads back to UpdateTab when the next auction ends. Bids,
 * buyouts, sales and cancellations end in OnAnswered, which updates the tab too.
 */
#include "events/auction/AuctionPage.h"

#include <cmath>
#include <limits>

#include "core/TimeUtils.h"
#include "definitions/GameDefinitions.h"
#include "enums/GlobalSettings.h"
#include "enums/GuiPageIdentifier.h"
#include "events/auction/AuctionFilters.h"
#include "events/auction/AuctionPriceDialogs.h"
#include "model/auction/AuctionState.h"
#include "model/cards/CardInventoryState.h"
#include "net/GameServer4X.h"
#include "net/PlayerOrder.h"
#include "net/ServerTime.h"
#include "texts/StringTable.h"
#include "ui/lists/ViewManager.h"
#include "ui/pages/DialogSystem.h"
#include "ui/pages/GeneralInfoDialog.h"
#include "ui/pages/GuiPage.h"
#include "ui/widgets/ServerContent.h"
#include "ui/widgets/SubPages.h"

MEMBERS(AuctionPage, tabs, filters, answer, auctions, cardsToSell, ShowsAuctions, HasFilters,
        NumberOfPages, CurrentPage, NothingText, NothingHint, NextPage, PreviousPage)

using enum AuctionPage::AuctionView;

namespace {

struct Words {
  Strings text, hint;
};

// Sell and Rules fall under the default and share the words of AllAuctions.
Words WordsForNothing(AuctionPage::AuctionView view) {
  switch (view) {
    case CurrentlySelling:
      return {Strings::AUCTION_NO_SALES, Strings::AUCTION_NO_SALES_INFO};
    case Bidding:
      return {Strings::AUCTION_NO_BIDS, Strings::AUCTION_NO_BIDS_INFO};
    default:
      return {Strings::AUCTION_NOTHING, Strings::STORE_NOTHING_INFO};
  }
}

}  // namespace

void AuctionPage::OnEnable() {
  // Heard even while the page is not open, because each result has to be counted off in awaited_;
  // OnResult itself checks whether there is a page to draw on.
  Listen(GameServer4X::_onAuctionResultReceived, &AuctionPage::OnResult);
  ListenWhileOpen(answer->CurrentState.Changed, &AuctionPage::ShowResult);
  ListenWhileOpen(CardInventoryState::_onUpdateInventoryState, &AuctionPage::UpdateTab);
  Listen(filters->Changed, &AuctionPage::SetPage);
  ListenWhileOpen(tabs->Current.Changed, &AuctionPage::SetPage);
}

void AuctionPage::OnShow(const GuiPageParameters&) {
  filters->ResetFilters();
  asked_ = {};
  awaited_ = 0;  // one may have been lost with the line, after its acknowledgement
  auctions->SetItems({});
  // If the first tab is current already, showing it again would be no change to listen for, so
  // SetPage is called directly. Otherwise the change of tab calls it through the listener.
  if (View() == AllAuctions) return SetPage();
  tabs->Show(AllAuctions);
}

// The value of the current tab is taken as an AuctionView, so the tabs must stand in the order of
// that enum, with AllAuctions at 0.
AuctionPage::AuctionView AuctionPage::View() const { return AuctionView(*tabs->Current); }

// Starts the view afresh at page 1. The count of pages is 1 until a result or the number of cards
// says otherwise. Rules has neither auctions nor filters, so UpdateTab loads nothing for it.
void AuctionPage::SetPage() {
  const AuctionView view = View();
  ShowsAuctions = view == AllAuctions || view == CurrentlySelling || view == Bidding;
  HasFilters = view == AllAuctions || view == Sell;
  const Words nothing = WordsForNothing(view);
  NothingText = StringTable::GetString(nothing.text);
  NothingHint = StringTable::GetString(nothing.hint);
  NumberOfPages = 1;
  OpenPage(1);
}

void AuctionPage::TurnTo(int page) {
  // With 3 pages, 4 turns to 1 and 0 turns to 3. With a single page both lead back to the current
  // one, and nothing is asked again.
  const int turned = page > NumberOfPages ? 1 : page < 1 ? *NumberOfPages : page;
  if (turned != CurrentPage) OpenPage(turned);
}

void AuctionPage::OpenPage(int page) {
  CurrentPage = page;
  for (const auto& list : {auctions, cardsToSell}) {
    if (list->scrollRect) list->scrollRect->ResetScroll();  // none before it is first seen
  }
  UpdateTab();
}

void AuctionPage::UpdateTab() {
  update_.Stop();
  // Each request starts from the filters, so what was searched for in another tab would otherwise
  // narrow the player's own sales or bids, where he has no filters to see or change.
  if (!HasFilters) filters->ResetFilters();
  if (ShowsAuctions) RequestAuctionData();
  if (View() == Sell) ShowCardsToSell();
}

/// What is there stays until the answer comes, unless the player wants to see something else.
void AuctionPage::RequestAuctionData() {
  Server::RequestAuctionSearch request = filters->Request();
  // The request counts pages from 0, CurrentPage from 1: page 3 is asked for as 2.
  request.page = CurrentPage - 1;
  request.playersListings = View() == CurrentlySelling;
  request.playersBids = View() == Bidding;
  if (request != asked_) auctions->SetItems({});
  asked_ = request;
  // The former result must not be drawn as the answer to this request if the state of answer
  // changes before the new result arrives.
  result_.reset();
  // Each request sent adds one awaited result. A refused one will bring none, so it is taken off
  // again; when an answer is lost, the count can no longer be relied on and starts again from 0.
  answer->Ask({this, [this, request](const AckHandler& answered) {
                 ++awaited_;
                 const auto acknowledged = [this, answered](int messageId, int status) {
                   if (IsRefused(status)) --awaited_;
                   if (IsLost(status)) awaited_ = 0;
                   answered(messageId, status);
                 };
                 AuctionState::Instance->RequestAuctionData(request, {this, acknowledged});
               }});
}

/// It may be the answer to what the player wanted to see before.
void AuctionPage::OnResult(const Server::AuctionResult& result) {
  awaited_ = std::max(awaited_ - 1, 0);
  // Only the last awaited result counts. After two quick requests awaited_ is 2: the first result
  // brings it to 1 and is dropped, the second brings it to 0 and is kept. A result that comes when
  // the count is already 0 is kept as well.
  if (awaited_ > 0) return;
  result_ = result;
  if (ParentPage().IsOpen()) ShowResult();
}

// Called both when the result comes and when the state of answer changes, in whichever order; the
// earlier call returns here and the later one draws.
void AuctionPage::ShowResult() {
  if (!ShowsAuctions || !result_ || answer->CurrentState != ServerContent::State::Answered) return;
  // Among the tabs with auctions only AllAuctions has filters, and only there is the server's
  // count of pages used. The player's sales and bids are one page.
  NumberOfPages = HasFilters ? std::max(result_->pageTotal, 1) : 1;
  // On page 5 of what are now 3 pages, this opens page 3 and asks for it, instead of showing an
  // empty list.
  if (CurrentPage > NumberOfPages) return TurnTo(NumberOfPages);  // others were faster
  std::vector<Ref<AuctionLot>> lots;
  // Stays infinite if no auction in the list is still running, and then no timer is started. Those
  // that have ended are passed over, as their time left would call for an update at once.
  double firstEnd = std::numeric_limits<double>::infinity();
  for (const Server::Auction& auction : result_->auctions) {
    lots.push_back(New<AuctionLot>(auction, View() == CurrentlySelling));
    const TimeSpan left = TimeUtils::FromUnixTime(auction.endTime) - ServerTime::CurrentTime();
    if (left > TimeSpan()) firstEnd = std::min(firstEnd, left.TotalSeconds());
  }
  auctions->SetItems(lots);
  ViewQueue::FlushAll(ViewQueue::Group::Cards);  // no price beside the card before
  if (std::isfinite(firstEnd)) update_ = StartTask(UpdateIn(firstEnd));
}

Task AuctionPage::UpdateIn(double seconds) {
  const int shortest =
      GameDefinitions::GlobalSettingAsInt(GlobalSettings::AuctionPageRefreshIntervalSeconds);
  // The setting is a lower bound against asking too often: if it were 30, an auction ending in 2
  // seconds would be updated after 30, one ending in 300 after 300.
  co_await Seconds(std::max(seconds, double(shortest)));
  UpdateTab();
}

void AuctionPage::ShowCardsToSell() {
  const std::vector<Ref<Monster>> cards = filters->CardsToSell();
  const int count = int(cards.size());
  const int perPage =
      std::max(GameDefinitions::GlobalSettingAsInt(GlobalSettings::AuctionResultsPerPage), 1);
  // Rounds up: 45 cards at 20 a page give (45 + 19) / 20 = 3 pages, and page 3 holds the indices
  // 40 to 44. No cards still make one empty page. The page is then limited to the last one, since
  // cards may have gone since it was opened.
  NumberOfPages = std::max((count + perPage - 1) / perPage, 1);
  CurrentPage = std::min(*CurrentPage, *NumberOfPages);
  std::vector<Ref<AuctionLot>> lots;
  for (int i = (CurrentPage - 1) * perPage; i < std::min(CurrentPage * perPage, count); ++i) {
    lots.push_back(New<AuctionLot>(cards[std::size_t(i)]));
  }
  cardsToSell->SetItems(lots);
  ViewQueue::FlushAll(ViewQueue::Group::Cards);
}

// The lot is copied into the callback, so it outlives a refresh of the list while the dialog is
// open. A card of the player's own leads to a reserve price, one from an auction to a bid.
void AuctionPage::AskForPrice(const Ref<AuctionLot>& lot) {
  auto ask = [&](GuiPageIdentifier dialog,
                 void (AuctionPage::*answer)(const Ref<AuctionLot>&, int)) {
    DialogSystem::ShowPage(
        {dialog, AuctionPriceDialogParameters{
                     lot, {this, [=, this](int price) { (this->*answer)(lot, price); }}}});
  };
  if (lot->CanBeSold()) {
    ask(GuiPageIdentifier::s_dialog_auction_set_reserve, &AuctionPage::CreateAuctionEntry);
  } else {
    ask(GuiPageIdentifier::s_dialog_auction_bid, &AuctionPage::CreateBid);
  }
}

void AuctionPage::CreateBid(const Ref<AuctionLot>& lot, int bid) {
  AuctionState::Instance->CreateBid({.auctionId = lot->Auction.id, .bid = bid},
                                    {this, &AuctionPage::OnAnswered});
}

void AuctionPage::Buyout(const Ref<AuctionLot>& lot) {
  const auto order = PlayerOrder::Of<Server::RequestAuctionBuyout>(lot->Auction.id.value_or(""));
  // A second press does nothing while the order for this auction is unanswered. The order is kept
  // per auction, so others can still be bought meanwhile.
  if (order.IsOpen()) return;
  AuctionState::Instance->Buyout({.auctionId = lot->Auction.id},
                                 order.UntilAnswered({this, &AuctionPage::OnAnswered}));
}

void AuctionPage::CancelSale(const Ref<AuctionLot>& lot) {
  const auto order = PlayerOrder::Of<Server::RequestAuctionRemove>(lot->Auction.id.value_or(""));
  if (order.IsOpen()) return;
  AuctionState::Instance->CancelSale({.auctionId = lot->Auction.id},
                                     order.UntilAnswered({this, &AuctionPage::OnAnswered}));
}

/// The card must be free again also when the page is gone by then.
void AuctionPage::CreateAuctionEntry(const Ref<AuctionLot>& lot, int reserve) {
  const Ref<Monster> card = lot->Card;
  // A card that already waits for the server is not offered twice. The mark set next is taken back
  // in the answer, whatever its status.
  if (card->NetworkBusy) return;
  card->NetworkUpdateRequested();
  // The callback has no owner, so it runs without the page. It holds the card itself, but only a
  // handle to the page, which it checks before use.
  AuctionState::Instance->CreateAuctionEntry(
      {.cardId = card->InventoryId, .reserve = reserve},
      {kNoOwner, [card, page = Handle<AuctionPage>(this)](int messageId, int status) {
         card->NetworkUpdateReceived();
         if (page) page->OnAnswered(messageId, status);
       }});
}

/// The tab shows what has become of it, also where the answer was lost.
void AuctionPage::OnAnswered(int, int status) {
  if (IsRefused(status)) {
    GeneralInfoDialog::ShowAtOnce({Strings::MENU_AUCTION, Strings::AUCTION_REFUSED});
  }
  // A closed page needs no update here, since OnShow and OnReturn load the tab anew.
  if (ParentPage().IsOpen()) UpdateTab();
}
