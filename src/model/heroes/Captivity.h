#pragma once

#include "engine/language/DateTime.h"

struct HeroInfo;

/// What the local player can do to the heroes of those whom he subjugated.
struct Captivity {
  static bool IsMySubject(const HeroInfo& hero);
  /// He holds fewer than his prison has room for.
  static bool PrisonHasSpace();
  static bool CastleIsAtCapturableLevel(const HeroInfo& hero);
  static bool CanCapture(const HeroInfo& hero);
  /// When a captive may be sacrificed.
  static DateTime SacrificeTime(const HeroInfo& hero);
  static bool CanSacrifice(const HeroInfo& hero);
  /// Leads to where the player frees himself, and his own hero with him.
  static void ShowSubjugationCamp();
};
