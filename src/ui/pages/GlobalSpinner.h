#pragma once

#include <string>

#include "core/MonoSingleton.h"
#include "engine/objects/SceneObject.h"
#include "engine/values/Event.h"
#include "engine/values/Global.h"

class CanvasGroup;
class Image;
class Text;

/// The one sign that the player has to wait, over all pages. Who needs it begins and ends it; it is
/// there while anybody does. It shows after a while only, so that short waits show nothing, but
/// blocks touches from the start, if that is wanted.
///
/// For a task, BlockingSpinner is safer, and whoever waits for an answer has an AnswerSpinner. An
/// end may come before its begin.
class GlobalSpinner : public MonoSingleton<GlobalSpinner> {
 public:
  /// The rest hangs below it. Active while the spinner is wanted or fades out.
  Handle<SceneObject> spinnerGroup;
  Handle<Image> spinnerBlocker;
  Handle<CanvasGroup> spinnerCanvas;
  Handle<Text> message;
  float spinnerInvisibleTime = 2;
  float spinnerFadeUpTime = 0.25f;
  float spinnerFadeDownTime = 0.15f;

  enum class Appears { Later, AtOnce };

  static void BeginSpinner();
  static void EndSpinner();
  static void BeginSpinnerBlocking(Appears appears = Appears::Later);
  static void EndSpinnerBlocking();
  /// Does not shorten what is left of an earlier one.
  static void ShowBlockingSpinnerForSeconds(float seconds);
  /// But for an AnswerSpinner.
  static bool HasBlockingSpinner();
  /// No touch reaches the pages, for a user of the spinner or for some seconds.
  static bool BlocksTouches();

  static void SetMessage(const std::string& text);
  static void ClearMessage() { SetMessage({}); }

  static bool IsActive();
  static Global<Event<bool>> _onGlobalSpinnerStateChange;

 protected:
  void OnStart() override;
  void OnUpdate() override;
  int Order() const override { return -2000; }  // before touches reach the pages

 private:
  void Fade(bool wanted);

  float activeTime_ = 0;
};

/// Blocks the player for as long as it lives.
class BlockingSpinner {
 public:
  BlockingSpinner() { GlobalSpinner::BeginSpinnerBlocking(); }
  BlockingSpinner(const BlockingSpinner&) = delete;
  ~BlockingSpinner() {
    if (hasMessage_) GlobalSpinner::ClearMessage();
    GlobalSpinner::EndSpinnerBlocking();
  }

  void SetMessage(const std::string& text) {
    hasMessage_ = true;
    GlobalSpinner::SetMessage(text);
  }

 private:
  bool hasMessage_ = false;
};

/// Blocks the player until the game server has answered: the message's handler holds it. While the
/// line is broken he can look around, since what became of the message is told after the next
/// login, and nobody knows when that is.
class AnswerSpinner {
 public:
  explicit AnswerSpinner(GlobalSpinner::Appears appears = GlobalSpinner::Appears::Later);
  AnswerSpinner(const AnswerSpinner&) = delete;
  ~AnswerSpinner();
};
