/*
 * Shows how far the way into the game is and what went wrong, and lets the layers below drive this
 * through LoadingScreen. The static functions work on the one page that OnCreate puts into the
 * shared state. Without a page the progress functions return quietly, while SetError opens it
 * first and then calls itself again. Progress is a target, and OnUpdate leads the visible bar
 * towards it. An error that is not instant waits in the state until OnUpdate has counted it down
 * or ClearError removes it.
 */
#include "session/LoadingPage.h"

#include <cmath>
#include <optional>

#include "core/LoadingScreen.h"
#include "core/NetworkUtils.h"
#include "diagnostics/VNOutput.h"
#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Settings.h"
#include "enums/GuiPageIdentifier.h"
#include "texts/OptionallyLocalisedString.h"
#include "texts/StringTable.h"
#include "ui/pages/GuiPageLoader.h"
#include "ui/pages/MenuSystem.h"

MEMBERS(LoadingPage, LoadingProgress, LoadingPercent, LoadingJob, LoadingError, LoadingBytesLeft,
        LoadingBytesRight, ShowBytes, ShowProgress, ShowError, UpdateNeeded)

namespace {

constexpr float kErrorDelaySeconds = 5;

// Not visible yet. Only OnUpdate lowers the countdown, so the time stands still while no page is
// updated.
struct PendingError {
  ConnectionErrors error;
  float countdown = kErrorDelaySeconds;
};

struct State {
  Handle<LoadingPage> page;
  std::optional<PendingError> pending;
};
Global<State> state;

// Holds nothing of its own, so one object serves whichever page is in the state at the time of a
// call.
struct Screen : LoadingScreen {
  bool IsLoaded() const override { return bool(state.page); }
  bool ShowsProgress() const override { return state.page && state.page->ShowProgress; }
  void ResetProgress(Strings job) override { LoadingPage::ResetProgress(job); }
  void SetProgress(float fraction, Strings job) override {
    LoadingPage::SetProgress(fraction, job);
  }
  void BumpProgress(float fraction) override { LoadingPage::BumpProgress(fraction); }
  void SetDownloadBytes(std::int64_t done, std::int64_t all) override {
    LoadingPage::SetDownloadBytes(done, all);
  }
  void ShowDetail(bool detail) override { LoadingPage::ShowDetail(detail); }
  bool HasError() const override { return LoadingPage::HasError(); }
  void ClearError() override { LoadingPage::ClearError(); }
  void SetError(ConnectionErrors error) override { LoadingPage::SetError(error); }
  void MoveToPage(Callback<void()> whenLoaded) override {
    LoadingPage::MoveToPage(std::move(whenLoaded));
  }
  void UnloadOtherPages() override {
    GuiPageLoader::UnloadAllPages({GuiPageIdentifier::s_menu_loading_page});
  }
};

}  // namespace

void LoadingPage::Provide() { LoadingScreen::Current = std::make_shared<Screen>(); }

void LoadingPage::MoveToPage(Callback<void()> whenShown) {
  MenuSystem::MoveToPage({GuiPageIdentifier::s_menu_loading_page},
                         {.replaceCurrent = true,
                          .resetPageIfCurrent = false,
                          .whenShown = {kNoOwner, [=] { whenShown(); }}});
}

void LoadingPage::ResetProgress(Strings job) {
  if (!state.page) return;
  // Only the target falls here. The bar follows in the next OnUpdate, which goes down in a single
  // step.
  state.page->targetProgress_ = 0;
  state.page->LoadingJob = StringTable::GetString(job);
  state.page->ShowBytes = false;
}

void LoadingPage::SetProgress(float fraction, Strings job) {
  if (!state.page) return;
  LoadingPage& page = *state.page;
  page.targetProgress_ = std::clamp(fraction, 0.0f, 1.0f);
  // A bar beyond the new target drops to it at once; one below it stays and is led up by OnUpdate.
  // With the bar at 0.6, a fraction of 0.4 shows 40 percent now, while 0.9 leaves it at 60 for the
  // moment.
  page.LoadingProgress = std::min(*page.LoadingProgress, page.targetProgress_);
  page.ShowPercent();
  if (job != Strings()) page.LoadingJob = StringTable::GetString(job);
}

void LoadingPage::BumpProgress(float fraction, Strings job) {
  // Adds to the target and not to the visible bar, so quick bumps count in full: two of 0.25 from
  // 0 make 0.5, however far the bar has come.
  if (state.page) SetProgress(state.page->targetProgress_ + fraction, job);
}

void LoadingPage::SetDownloadBytes(std::int64_t done, std::int64_t all) {
  if (!state.page) return;
  state.page->LoadingBytesLeft = VNOutput::FormatMemorySize(done);
  state.page->LoadingBytesRight = VNOutput::FormatMemorySize(all);
  state.page->ShowBytes = true;
}

void LoadingPage::ShowDetail(bool detail) {
  if (state.page) state.page->ShowProgress = state.page->ShowBytes = detail;
}

bool LoadingPage::HasError() { return state.page && state.page->ShowError; }

void LoadingPage::ClearError() {
  state.pending.reset();
  if (state.page) state.page->ShowError = false;
}

void LoadingPage::SetError(ConnectionErrors error) {
  if (InfoOf(error).isInstant) return SetError(error, "");
  if (!state.page) return MoveToPage({kNoOwner, [error] { SetError(error); }});
  // The first one's time counts.
  if (!state.pending) state.pending = PendingError{};
  // Only the error is exchanged. If a second one comes 3 seconds after the first, it is the one
  // that shows when the remaining 2 have passed.
  state.pending->error = error;
}

void LoadingPage::SetError(ConnectionErrors error, const std::string& message) {
  if (!state.page) return MoveToPage({kNoOwner, [=] { SetError(error, message); }});
  const ConnectionErrorInfo& info = InfoOf(error);
  const bool isOffline =
      info.message == Strings::ACCOUNT_CONNECTION_FAILURE && !NetworkUtils::NetworkAvailable();
  const Strings cause = isOffline ? Strings::NETWORK_REACHABILITY_LOST : info.message;
  const std::string text = message.empty() ? StringTable::GetString(cause) : message;
  // The code remains that of the error itself, even where the text above came from the caller or
  // tells of the missing network.
  const OptionallyLocalisedString code(Strings::ERROR_CODE, {info.code});
  // The countdown stays at or below zero once it has run out, so without this OnUpdate would set
  // the error anew in every frame.
  state.pending.reset();
  state.page->LoadingError = text + "\n[" + code.ToString() + "]";
  state.page->ShowError = true;
  ResetProgress();  // what it told of has come to nothing
  state.page->UpdateNeeded =
      info.message == Strings::LOGIN_SERVER_INCOMPATIBLE && !Settings::Text("storePage").empty();
}

void LoadingPage::OnCreate() { state.page = *this; }

void LoadingPage::OnShow(const GuiPageParameters&) {
  // Shown anew within one frame, it keeps its error.
  if (hiddenInFrame_ == Clock::FrameCount()) return;
  ClearError();
  ShowDetail(false);
}

void LoadingPage::OnHide(const GuiPageParameters&) { hiddenInFrame_ = Clock::FrameCount(); }

void LoadingPage::OnUpdate() {
  // The error is passed by value, which matters because SetError empties the pending one while it
  // runs.
  if (state.pending && (state.pending->countdown -= Clock::TouchDeltaTime()) <= 0) {
    SetError(state.pending->error, "");
  }
  const float missing = targetProgress_ - *LoadingProgress;
  // Each frame covers a share of the missing part as large as its seconds: with 0.5 missing, a
  // frame of 0.1 seconds adds 0.05. The bar thus slows down near the target, and the cap keeps a
  // very long frame from carrying it beyond.
  const float step = std::min(Clock::DeltaTime(), 1.0f);
  LoadingProgress = missing > 0 ? *LoadingProgress + missing * step : targetProgress_;
  ShowPercent();
}

// Rounds to the nearest whole number, so 0.996 already reads as 100.
void LoadingPage::ShowPercent() { LoadingPercent = std::nearbyint(*LoadingProgress * 100); }
