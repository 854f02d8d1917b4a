#pragma once

/// The bundles without which no scene can be shown. They come with the application.
class FirstBundles {
 public:
  /// Begins with the asset list and the bundles of the last run, if they are of this build, and
  /// otherwise with what the application brings along.
  static void Load();
};
