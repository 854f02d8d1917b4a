#pragma once

#include "engine/widgets/Text.h"

/// Writes a figure of how the game runs into a text, twice a second.
class DebugPerformance : public Component {
 public:
  enum class Display { MonoHeap, FPS, Tiles, TilePools };

  Handle<Text> text;  ///< missing: the one on the same object
  Display display = Display::FPS;
  double updateInterval = 0.5;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnUpdate() override;

 private:
  std::string Figure() const;

  double lastUpdate_ = 0;  // in real time
  int frames_ = 0;         // since then
};
