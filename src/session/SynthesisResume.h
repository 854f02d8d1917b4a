#pragma once

#include "engine/objects/Component.h"

struct SynthesisParameters;
namespace Server {
struct Card;
}

/// Leads the player back to a synthesis that he left unfinished: the server tells of its sacrifice
/// after the login. What is not possible any more is given up.
class SynthesisResume : public Component {
 protected:
  void OnCreate() override;

 private:
  void Resume(const Server::Card& sacrifice);
  Task OpenPage(SynthesisParameters synthesis);

  TaskHandle resuming_;  // one at a time; others are left alone
};
