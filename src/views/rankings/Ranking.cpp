#include "views/rankings/Ranking.h"

#include "core/TimeUtils.h"
#include "enums/RankingCriteria.h"
#include "ui/widgets/ServerContent.h"

MEMBERS(Ranking, Criterion, LastUpdated, SortBy, ShowEarlier, ShowLater)

static constexpr double kSecondsToAnswer = 30;
static constexpr int kEntriesVisible = 20;  // so many places does a piece have
static constexpr int kEntriesToFetch = 10;  // so far does the next one reach beyond it

Ranking::Ranking() { Criterion = RankingCriteria::PowerTotal; }

void Ranking::OnEnable() {
  BaseHookRuns<Ranking, "OnEnable">();
  piece_ = {};
  Ask();
}

/// For the piece that shows.
void Ranking::Ask() {
  Object().Get<ServerContent>()->Ask(
      {this, [this](const AckHandler& answered) {
         const int count = piece_.count;
         Request({piece_.start, count > 0 ? count : kEntriesVisible}, answered);
       }});
}

void Ranking::Request(Piece piece, const AckHandler& acknowledged) {
  leadsToOwnPlace_ = piece.start == 0;
  askedAt_ = DateTime::UtcNow();
  Send(piece, acknowledged);
}

void Ranking::SortBy(RankingCriteria criterion) {
  Criterion = criterion;
  Ask();
}

/// The player can ask again at once where no answer will come, and after a while in any case.
void Ranking::RequestMore(int start) {
  Request({std::max(start, 1), kEntriesVisible}, {this, [this](int, int status) {
                                                    if (!IsHandled(status)) askedAt_.reset();
                                                  }});
}

bool Ranking::IsAwaited() const {
  return askedAt_ && DateTime::UtcNow() - *askedAt_ <= TimeSpan::FromSeconds(kSecondsToAnswer);
}

void Ranking::ShowEarlier() {
  if (!IsAwaited() && piece_.start > 1) RequestMore(piece_.start - kEntriesToFetch);
}

void Ranking::ShowLater() {
  if (IsAwaited() || piece_.start + piece_.count >= total_) return;
  RequestMore(std::min(piece_.start + kEntriesToFetch, total_ - kEntriesVisible));
}

/// The list must show before it can be scrolled.
void Ranking::TellAnswer(std::int64_t lastUpdated) {
  askedAt_.reset();
  LastUpdated = TimeUtils::FromUnixTime(lastUpdated);
  Object().Get<ServerContent>()->CurrentState = ServerContent::State::Answered;
}
