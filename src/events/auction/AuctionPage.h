#pragma once

#include "events/auction/AuctionEntry.h"
#include "net/AckHandler.h"
#include "ui/pages/GuiPageContent.h"

class AuctionFilters;
class ServerContent;
class SubPages;

/// The auction house, where players sell cards to each other: what is for sale, what the player
/// sells and bids on, and his cards that he could sell.
class AuctionPage : public GuiPageContent {
 public:
  /// Its tabs.
  enum class AuctionView { AllAuctions, Sell, CurrentlySelling, Bidding, Rules };

  Handle<SubPages> tabs;
  Handle<AuctionFilters> filters;
  Handle<ServerContent> answer;
  Handle<AuctionListView> auctions, cardsToSell;

  Bindable<bool> ShowsAuctions, HasFilters;
  Bindable<int> NumberOfPages{1}, CurrentPage{1};
  Bindable<std::string> NothingText, NothingHint;  // in place of auctions

  // For buttons; each page leads round to the other end.
  void NextPage() { TurnTo(CurrentPage + 1); }
  void PreviousPage() { TurnTo(CurrentPage - 1); }

  // What the player does with a card, for its row.
  void AskForPrice(const Ref<AuctionLot>& lot);
  void Buyout(const Ref<AuctionLot>& lot);
  void CancelSale(const Ref<AuctionLot>& lot);

 protected:
  void OnEnable() override;
  void OnShow(const GuiPageParameters&) override;
  /// To the page that he left, with its filters.
  void OnReturn(const GuiPageParameters&) override { UpdateTab(); }
  void OnHide(const GuiPageParameters&) override { update_.Stop(); }

 private:
  AuctionView View() const;
  void SetPage();
  void TurnTo(int page);
  void OpenPage(int page);
  void UpdateTab();
  void RequestAuctionData();
  void OnResult(const Server::AuctionResult& result);
  void ShowResult();
  Task UpdateIn(double seconds);
  void ShowCardsToSell();

  void CreateBid(const Ref<AuctionLot>& lot, int bid);
  void CreateAuctionEntry(const Ref<AuctionLot>& lot, int reserve);
  void OnAnswered(int messageId, int status);

  Server::RequestAuctionSearch asked_;
  std::optional<Server::AuctionResult> result_;  // to that
  int awaited_ = 0;                              // results that are to come
  TaskHandle update_;
};
