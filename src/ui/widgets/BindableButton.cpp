/*
 * Fills the two bindable texts, the place formatted by TextFormatting, and adds the click action
 * if a Button stands beside it.
 */
#include "ui/widgets/BindableButton.h"

#include "engine/objects/Members.h"
#include "engine/widgets/Button.h"
#include "ui/formatting/TextFormatting.h"

MEMBERS(BindableButton, label, location)

void BindableButton::SetUp(std::string text, Vector2 place, Callback<void()> click) {
  label = std::move(text);
  location = TextFormatting::FormatLocation(place);
  if (Handle<Button> button = Object().Get<Button>()) button->onClick += std::move(click);
}
