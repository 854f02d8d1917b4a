#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

/// The addresses of the environment that the player is in, as they are when the view is enabled.
class ServerURLView : public Component {
 public:
  Bindable<std::string> AuthenticationServerURL, ForumsURL, NewsURL;
  Bindable<bool> HasNews;

 protected:
  void OnEnable() override;
};
