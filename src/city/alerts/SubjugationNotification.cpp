#include "city/alerts/CityMarker.h"
#include "city/buildings/panels/SubjugationCampView.h"

namespace {

/// Another player holds the city, and it could be freed.
class SubjugationNotification : public CityMarker {
 public:
  Bindable<bool> NotificationVisible;

 protected:
  void Refresh() override;
  void OnEnable() override;
};

}  // namespace

MEMBERS(SubjugationNotification, NotificationVisible)

void SubjugationNotification::Refresh() {
  NotificationVisible = SubjugationCampView::CanFreeCity() && !CooldownActive();
}

void SubjugationNotification::OnEnable() {
  CityMarker::OnEnable();
  RefreshEvery(1);
}
