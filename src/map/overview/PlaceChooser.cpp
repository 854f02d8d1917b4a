/*
 * Brings taps, typed coordinates and calls from lists together in one selected cell. All of them
 * pass through Select, which keeps the cell within the player's bounds and writes it back to the
 * input fields. GoTo also raises Wanted, for listeners that move a view.
 */
#include "map/overview/PlaceChooser.h"

#include "engine/language/NumberText.h"
#include "engine/language/Numbers.h"
#include "engine/objects/Members.h"
#include "engine/objects/RectTransform.h"
#include "engine/widgets/InputField.h"
#include "map/overview/RegionPicture.h"
#include "model/player/PlayerState.h"
#include "ui/widgets/ConvertPointerClickToLocalSpace.h"

MEMBERS(PlaceChooser, picture, xInput, yInput, Region, SelectedLocation)

void PlaceChooser::OnEnable() {
  Listen(picture->_onGetLocalSpaceClick, &PlaceChooser::OnTap);
  Listen(xInput->onEndEdit, [this](const std::string&) { OnEntered(); });
  Listen(yInput->onEndEdit, [this](const std::string&) { OnEntered(); });
}

void PlaceChooser::Select(Vector2 location) {
  if (!PlayerState::me) return;  // the session is over
  // Held to the player's whole bounds, not to the Region in the picture: with bounds up to 200, an
  // x of 250 becomes 200.
  const Vector2 cell =
      PlayerState::me->MapBounds.Clamp(IntVector2{RoundToInt(location.x), RoundToInt(location.y)});
  SelectedLocation = cell;
  xInput->text = ToText(ToInt(cell.x));
  yInput->text = ToText(ToInt(cell.y));
}

void PlaceChooser::GoTo(Vector2 location, bool closer) {
  // Select comes first because listeners of Wanted read SelectedLocation.
  Select(location);
  Wanted(closer);
}

void PlaceChooser::OnTap(Vector2 point) {
  const Rect area = RectTransform::Of(*picture).LocalRect();
  // Turns the point into parts of the picture: 50 from the left edge of a width of 200 is 0.25.
  const Vector2 fromCorner = point - area.Min(), size = area.Max() - area.Min();
  Select(RegionPicture::CellAt({fromCorner.x / size.x, fromCorner.y / size.y}, Region));
}

void PlaceChooser::OnEntered() {
  const auto entered = [](const InputField& field) {
    // Text that is no whole number counts as 0, which Select then moves into the bounds.
    return float(Parse<int>(*field.text).value_or(0));
  };
  GoTo({entered(*xInput), entered(*yInput)});
}
