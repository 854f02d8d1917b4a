#include "views/protection/TimeWheel.h"

#include "ui/scrolling/ScrollRectSnap.h"

MEMBERS(TimeWheel, snap, validColour, invalidColour)

void TimeWheel::Fill(const std::vector<std::string>& texts, int chosen) {
  const std::vector<Handle<Text>> entries = Populate(int(texts.size()));
  for (std::size_t i = 0; i < entries.size(); ++i) entries[i]->text = texts[i];
  SetValid(int(texts.size()));
  snap->SetStartingPage(chosen);
  snap->ResetPages();
}

int TimeWheel::Chosen() const { return snap->CurrentPage; }

void TimeWheel::SetValid(int count) {
  const std::vector<Handle<Text>> entries = Populate(ListSize);
  for (int i = 0; i < int(entries.size()); ++i) {
    entries[std::size_t(i)]->colour = i < count ? validColour : invalidColour;
  }
}
