#pragma once

#include "engine/objects/Component.h"

/// Knows by which name the template that it is a part of is found, for whoever checks the content.
class BundleContentValidator : public Component {
 public:
  bool ValidateName() const { return Name() == GetCorrectName(); }
  /// Says what is wrong, if anything.
  bool ValidateName(std::string& error) const;

  virtual std::string GetCorrectName() const = 0;
};
