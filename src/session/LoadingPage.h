#pragma once

#include "core/ConnectionErrors.h"
#include "engine/objects/Bindable.h"
#include "ui/pages/GuiPageContent.h"

enum class Strings : std::int32_t;

/// Stands behind every stage on the way into the game, and tells how far it is and what goes wrong.
/// Errors that often pass by themselves show only after some seconds.
///
/// The rooms below know it as LoadingScreen. While it is not loaded, only MoveToPage and SetError
/// do anything: they open it.
class LoadingPage : public GuiPageContent {
 public:
  Bindable<float> LoadingProgress;   // 0 to 1; follows what was reached
  Bindable<float> LoadingPercent;    // whole ones
  Bindable<std::string> LoadingJob;  // what is being done
  Bindable<std::string> LoadingError;
  Bindable<std::string> LoadingBytesLeft, LoadingBytesRight;  // done, and all
  Bindable<bool> ShowBytes, ShowProgress, ShowError;
  Bindable<bool> UpdateNeeded;  // the error goes away with a newer program

  /// For LoadingScreen, from now on.
  static void Provide();

  /// Calls back at once where it is open.
  static void MoveToPage(Callback<void()> whenShown);

  static void ResetProgress(Strings job = {});
  /// Without a job the former one stays.
  static void SetProgress(float fraction, Strings job = {});
  static void BumpProgress(float fraction, Strings job = {});
  static void SetDownloadBytes(std::int64_t done, std::int64_t all);
  static void ShowDetail(bool detail);

  static bool HasError();
  static void ClearError();
  static void SetError(ConnectionErrors error);
  /// At once, with a text of its own.
  static void SetError(ConnectionErrors error, const std::string& message);

 protected:
  void OnCreate() override;
  void OnShow(const GuiPageParameters&) override;
  void OnHide(const GuiPageParameters&) override;
  void OnUpdate() override;

 private:
  void ShowPercent();

  float targetProgress_ = 0;
  int hiddenInFrame_ = 0;
};
