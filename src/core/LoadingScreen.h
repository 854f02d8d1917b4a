#pragma once

#include <cstdint>
#include <memory>

#include "core/ConnectionErrors.h"
#include "engine/values/Callback.h"
#include "engine/values/Global.h"

enum class Strings : std::int32_t;

/// The loading page as the rooms below its own see it. The room that has the page puts its own in
/// place of this one, which does nothing: so it is before there are pages.
class LoadingScreen {
 public:
  static Global<std::shared_ptr<LoadingScreen>> Current;
  virtual ~LoadingScreen() = default;

  virtual bool IsLoaded() const { return false; }
  /// Whether it shows numbers beside its bar.
  virtual bool ShowsProgress() const { return false; }

  // These do nothing while the page isn't loaded.
  virtual void ResetProgress(Strings /*job*/) {}
  virtual void SetProgress(float /*fraction*/, Strings /*job*/) {}
  virtual void BumpProgress(float /*fraction*/) {}
  virtual void SetDownloadBytes(std::int64_t /*done*/, std::int64_t /*all*/) {}
  virtual void ShowDetail(bool /*detail*/) {}
  virtual bool HasError() const { return false; }
  virtual void ClearError() {}

  /// Opens the page where needed.
  virtual void SetError(ConnectionErrors /*error*/) {}
  virtual void MoveToPage(Callback<void()> /*whenLoaded*/) {}
  virtual void UnloadOtherPages() {}
};
