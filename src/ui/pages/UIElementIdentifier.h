#pragma once

#include <string>

#include "engine/objects/Component.h"

/// Names its object for those who look for it: `UIElementRepository::GetNamedElement("build")`.
class UIElementIdentifier : public Component {
 public:
  std::string id;

  /// An empty one changes nothing.
  void SetID(const std::string& identifier);

 protected:
  void OnEnable() override;
  void OnDestroy() override;
};
