#include "ui/widgets/ServerContent.h"

#include "engine/objects/Members.h"
#include "engine/platform/Clock.h"
#include "net/IfCutOff.h"

MEMBERS(ServerContent, CurrentState, IsWaiting, IsAnswered, IsRefused, Empty, HasNothing, AskAgain)
ENUM_MEMBERS(ServerContent::State, Idle, Waiting, Answered, Refused)

static constexpr double kSecondsAfterLoss = 1, kSecondsForAnswer = 0.5;

void ServerContent::OnEnable() { Listen(std::tie(CurrentState, Empty), &ServerContent::ShowState); }

void ServerContent::Ask(Request request) {
  request_ = std::move(request);
  AskAgain();
}

void ServerContent::AskAgain() {
  againAt_.reset();
  settledAt_.reset();
  CurrentState = State::Waiting;
  request_({this, [this, question = ++question_](int messageId, int status) {
              OnAnswered(question, messageId, status);
            }});
}

void ServerContent::OnAnswered(int question, int messageId, int status) {
  if (question != question_) return;
  if (IsCutOff(messageId, status)) {
    againAt_ = Clock::RealTime() + kSecondsAfterLoss;
  } else {
    settledAt_ = Clock::RealTime() + kSecondsForAnswer;
    CurrentState = IsHandled(status) ? State::Answered : State::Refused;
  }
}

// Only while somebody looks.
void ServerContent::OnUpdate() {
  if (againAt_ && Clock::RealTime() >= *againAt_) AskAgain();
  if (settledAt_ && Clock::RealTime() >= *settledAt_) {
    settledAt_.reset();
    ShowState();
  }
}

void ServerContent::ShowState() {
  IsAnswered = CurrentState == State::Answered;
  IsRefused = CurrentState == State::Refused;
  const bool isEmpty = IsAnswered && Empty;
  HasNothing = isEmpty && !settledAt_;
  IsWaiting = CurrentState == State::Waiting || (isEmpty && settledAt_);
}
