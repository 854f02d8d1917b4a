#pragma once

#include "engine/objects/Component.h"

struct SynthesisParameters;
namespace Server {
struct Card;
struct SimpleStatus;
}  // namespace Server

/// Leads the player back to a synthesis that he left unfinished: the server tells of its sacrifice
/// after the login. What is not possible any more is given up. A break of the line doesn't decide
/// about a failure either.
class SynthesisResume : public Component {
 protected:
  void OnCreate() override;

 private:
  void Resume(const Server::Card& sacrifice);
  void OnStatus(const Server::SimpleStatus& status);
  Task OpenPage(SynthesisParameters synthesis);

  TaskHandle resuming_;  // one at a time; others are left alone
};
