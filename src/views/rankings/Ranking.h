#pragma once

#include <optional>

#include "net/AckHandler.h"
#include "ui/lists/DynamicListView.h"

class ServerContent;
enum class RankingCriteria : std::int32_t;

/// A ranking that the server makes, beside the ServerContent that it fills. It is asked for in
/// pieces: first the one with the player's own place, then those before and behind it, when he
/// pulls the list past its ends.
class Ranking : public Component {
 public:
  Bindable<RankingCriteria> Criterion;  ///< by what it is sorted
  Bindable<DateTime> LastUpdated;       ///< when the server made it

  Ranking();

  void SortBy(RankingCriteria criterion);
  // For the ends of the list.
  void ShowEarlier();
  void ShowLater();

 protected:
  // Those who override it call it.
  void OnEnable() override;

  struct Piece {
    int start = 0;  // 0: the server chooses the one with the player's own place
    int count = 0;
  };
  virtual void Send(Piece piece, const AckHandler& acknowledged) = 0;

  /// What an answer says of the piece that it brings.
  template <class Answer>
  void Take(const Answer& answer) {
    piece_ = {answer.rankStart, answer.rankCount};
    total_ = answer.countTotal;
    TellAnswer(answer.lastUpdated);
  }
  /// The answer is the first one.
  bool LeadsToOwnPlace() const { return leadsToOwnPlace_; }

 private:
  void Ask();
  void Request(Piece piece, const AckHandler& acknowledged);
  void RequestMore(int start);
  bool IsAwaited() const;
  void TellAnswer(std::int64_t lastUpdated);

  Piece piece_;  // that shows
  int total_ = 0;
  bool leadsToOwnPlace_ = false;
  std::optional<DateTime> askedAt_;
};

/// A ranking whose places are shown by such views.
template <class View>
class RankingOf : public Ranking {
 public:
  Handle<DynamicListView<View>> list;

 protected:
  template <class Answer>
  void Show(const Answer& answer, int ownRank) {
    if (answer.sortCriterion != Criterion) return;  // the player has sorted anew before it came
    Take(answer);
    std::vector<Ref<Entry>> entries;
    // A place stays the same object, whoever holds it: so the list leaves it where it is.
    for (int i = 0; i < int(answer.entries.size()); ++i) {
      const int known = answer.rankStart - start_ + i;
      const bool isKnown = known >= 0 && known < int(entries_.size());
      entries.push_back(isKnown ? entries_[std::size_t(known)] : New<Entry>());
      *entries.back() = answer.entries[std::size_t(i)];
    }
    entries_ = std::move(entries);
    start_ = answer.rankStart;
    list->scrollRect->velocity = {};  // it may still spring back from its end
    list->SetItems({entries_.begin(), entries_.end()});
    list->RefreshAllViews();
    if (!LeadsToOwnPlace()) return;
    const float below =
        float(ownRank - answer.rankStart) / float(std::max(entries_.size(), 2ul) - 1);
    list->scrollRect->SetVerticalPosition(1 - std::clamp(below, 0.0f, 1.0f));
  }

 private:
  using Entry = std::remove_const_t<items::Class<typename DynamicListView<View>::Item>>;
  std::vector<Ref<Entry>> entries_;
  int start_ = 0;  // the place of the first one
};
