/*
 * Counts frames until more than updateInterval seconds of real time have passed, then writes the
 * figure that display chooses and starts counting anew.
 */
#include "diagnostics/debug/DebugPerformance.h"

#include "diagnostics/GameFacts.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/Format.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"

MEMBERS(DebugPerformance, text, display, updateInterval)
using Display = DebugPerformance::Display;
ENUM_MEMBERS(Display, MonoHeap, FPS, Tiles, TilePools)

void DebugPerformance::OnCreate() {
  if (!text) text = Object().Get<Text>();
}

void DebugPerformance::OnEnable() {
  if (text) text->text = "";
}

void DebugPerformance::OnUpdate() {
  ++frames_;
  if (Clock::RealTime() <= lastUpdate_ + updateInterval) return;
  // Figure divides by the time since lastUpdate_, so both resets must come after it.
  if (text) text->text = Figure();
  frames_ = 0;
  lastUpdate_ = Clock::RealTime();
}

std::string DebugPerformance::Figure() const {
  switch (display) {
    case Display::MonoHeap:
      return "Mono=" + VNOutput::FormatMemorySize(Device::HeapReserved());
    case Display::FPS: {
      // 30 frames in 0.5 seconds make 60 a second, or 16.7 ms each.
      double perSecond = frames_ / (Clock::RealTime() - lastUpdate_);
      return Format("{0:F2}FPS {1:F1}ms", perSecond, 1000 / perSecond);
    }
    case Display::Tiles:
      return Format("{0} Tiles {1} Chunks", GameFacts::MapTiles(), GameFacts::MapChunks());
    case Display::TilePools:
      // Without pool figures the text keeps what it shows; OnUpdate has checked that there is a
      // text.
      return GameFacts::MapPools().value_or(*text->text);
  }
  return {};
}
