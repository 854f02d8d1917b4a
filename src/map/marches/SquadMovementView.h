#pragma once

#include "engine/assets/Sprite.h"
#include "engine/language/DateTime.h"
#include "engine/world/Drawable.h"

class DeploymentLine;
class MobileSquadView;

/// A squad's way over the map, which it goes evenly.
struct March {
  Vector2 StartLocation, EndLocation;  // cells, also between two
  DateTime StartTime, EndTime;
  ::Colour Colour;  // whose it is

  bool operator==(const March&) const = default;
};

/// A squad that marches over the map: its people, with a banner in its owner's colour, and their
/// road. They stand among the things on the land and are covered by what is nearer.
class SquadMovementView : public Drawable {
 public:
  // Pictures of those who go to the upper right, and on clockwise.
  std::vector<Handle<Sprite>> people, banners;
  float heightOfMiddle = 0;  ///< of the pictures over the ground
  Handle<DeploymentLine> line;
  Handle<MobileSquadView> squad;  ///< tells more of it; none where only its way is known

  void Show(const March& march);
  const March& Shown() const { return march_; }

  bool MayShow(const ScenePainter& painter) const override;
  void Draw(ScenePainter& painter) override;

 protected:
  void OnLateUpdate() override;

 private:
  Rect AreaOf(const Sprite& sprite) const;
  void FollowTime();

  March march_;
  std::size_t side_ = 0;
};
