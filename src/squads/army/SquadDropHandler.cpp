#include "squads/army/SquadDropHandler.h"

#include "engine/objects/Members.h"
#include "engine/widgets/ScrollView.h"
#include "engine/world/BoxCollider2D.h"
#include "enums/SquadGridTypes.h"

MEMBERS(SquadDropHandler, GridType)

void SquadDropHandler::OnCreate() {
  if (GridType == SquadGridTypes()) GridType = SquadGridTypes::Commander;
}

/// Scrolled away, it lies under other things that take cards.
void SquadDropHandler::OnUpdate() {
  const Handle<ScrollView> list = Object().GetInParents<ScrollView>();
  const Handle<BoxCollider2D> area = Object().Get<BoxCollider2D>();
  if (!list || !area) return;
  const RectTransform& own = RectTransform::Of(*this);
  const RectTransform& view = RectTransform::Of(*list);
  const Vector3 centre = own.LocalToWorld().Point(own.LocalRect().Centre());
  area->SetEnabled(view.LocalRect().Contains(view.LocalToWorld().Inverse().Point(centre).XY()));
}
