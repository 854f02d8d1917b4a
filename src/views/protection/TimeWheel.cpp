/*
 * Shows a list of texts as a snapping wheel and reports the chosen one by its index from 0.
 */
#include "views/protection/TimeWheel.h"

#include "ui/scrolling/ScrollRectSnap.h"

MEMBERS(TimeWheel, snap, validColour, invalidColour)

void TimeWheel::Fill(const std::vector<std::string>& texts, int chosen) {
  entries_ = Populate(int(texts.size()));
  for (std::size_t i = 0; i < entries_.size(); ++i) entries_[i]->text = texts[i];
  SetValid(int(texts.size()));
  snap->SetStartingPage(chosen);
  snap->ResetPages();
}

int TimeWheel::Chosen() const { return snap->CurrentPage; }

// Only colours the entries: one beyond the count can still be chosen, so whoever reads Chosen must
// limit it.
void TimeWheel::SetValid(int count) {
  for (int i = 0; i < int(entries_.size()); ++i) {
    entries_[std::size_t(i)]->colour = i < count ? validColour : invalidColour;
  }
}
