#pragma once

#include "engine/animation/Playhead.h"
#include "engine/animation/Skeleton.h"
#include "engine/objects/Component.h"

/// Moves a figure and shows it through the mesh renderer on its object. It goes on by itself in
/// every frame.
class SkeletalAnimation : public Component {
 public:
  Property<Handle<Skeleton>> skeleton{this};
  /// What plays, and whether again and again. Play and Reset start it.
  std::string animation;
  bool loops = true;
  /// 0 stands still.
  float timeScale = 1;

  bool HasAnimation(const std::string& name) const;
  /// From the beginning. Unknown ones change nothing.
  void Play(const std::string& name);
  /// Goes on at once by that time.
  void Advance(float seconds);
  /// The same, but what would have happened on the way is not told: nobody wants to hear what was
  /// passed over.
  void Skip(float seconds);
  /// Starts `animation` anew.
  void Reset();

  /// Seconds since it was started, counting on after its end.
  float Time() const { return float(playhead_.Time()); }
  /// Of playing it once.
  float Length() const;
  /// The names of the events in the skeleton's file.
  Event<const std::string&> Happened;

 protected:
  void OnCreate() override;
  void OnLateUpdate() override;
  void OnChanged(const void*) override { OnCreate(); }

 private:
  const Skeleton::Animation* Motion() const;
  void Pose();
  std::vector<const Skeleton::Event*> Move(float seconds);

  Playhead playhead_;
  Ref<Mesh> mesh_;
};
