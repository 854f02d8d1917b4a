#pragma once

#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"

enum class Strings : std::int32_t;

/// Makes a mail of a text that the page gives it, for an OpenURL or whoever else opens it.
class EmailComposer : public Component {
 public:
  Strings emailAddress{}, subject{};  // the scene sets them
  Bindable<std::string> EmailURL;

  void SetBodyString(const std::string& body);
};
