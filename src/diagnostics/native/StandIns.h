#pragma once

/// Plays the device's plug-ins, and the services behind them, where there are none: on a desktop
/// and in tests. What they are told stands in "outside_services.txt" in the persistent folder, a
/// line a call, without keys, tokens and receipts. content/settings.json says how they answer.
class StandIns {
 public:
  static void Provide();

 private:
  static void ProvideStore();
  static void ProvideSocialNetwork();
};
