#include "city/alerts/SubjugationNotification.h"

#include "city/buildings/panels/SubjugationCampView.h"

MEMBERS(SubjugationNotification, NotificationVisible)

void SubjugationNotification::Refresh() {
  NotificationVisible = SubjugationCampView::CanFreeCity() && !CooldownActive();
}

void SubjugationNotification::OnEnable() {
  CityMarker::OnEnable();
  RefreshEvery(1);
}
