#pragma once

#include "engine/assets/Sprite.h"
#include "engine/world/Drawable.h"

/// The way of a squad or an ark over the map: a row of dashes on the ground, paler where it has
/// been, with a head at its end.
class DeploymentLine : public Drawable {
 public:
  Handle<Sprite> dashes, head;  ///< white, from left to right
  /// How much of the way is behind, from 0 to 1.
  float walked = 0;
  /// It shows near both ends alone.
  bool isHinted = false;

  /// From one cell to another, or between them.
  void Init(Vector2 start, Vector2 destination, Colour colour);

  bool MayShow(const ScenePainter& painter) const override;
  void Draw(ScenePainter& painter) override;

 private:
  struct Stretch {
    float begin, end;  // as parts of the way
    Colour first, last;
  };
  bool IsBuilt() const;
  void Build();
  void Add(const Stretch& stretch);
  void AddHead();
  void AddPiece(Triangles& mesh, const Sprite& sprite, float from, float to, Rect texture,
                Colour8 first, Colour8 last) const;

  // In the world's x and z; the player sees the ground half as high as it is.
  Vector2 start_, end_;
  Vector2 along_, aside_;  // as the player sees them, of length 1
  float length_ = 0;
  Colour colour_;

  // What is drawn, until the squad has gone on a little.
  Triangles road_, point_;
  float builtWalked_ = -1;
  bool builtHinted_ = false;
};
