#pragma once

#include "engine/widgets/Text.h"
#include "session/Server4XView.h"

/// Writes how the connection does, and what time it is on the server, on the texts of its panel.
class ConnectionPanel : public Component {
 public:
  Handle<Server4XView> view;
  Handle<Text> server, state, clock, warning;

 protected:
  void OnUpdate() override;
};
