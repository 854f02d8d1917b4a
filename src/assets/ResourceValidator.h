#pragma once

#include "assets/BundleContentValidator.h"

enum class Resources : std::int32_t;

/// The name of a resource's icon: "resource_Wood".
class ResourceValidator : public BundleContentValidator {
 public:
  Resources resourceType{};

  std::string GetCorrectName() const override { return CorrectName(resourceType); }
  /// The icon's asset id.
  static std::int32_t CalculateCRC(Resources resource);

 private:
  static std::string CorrectName(Resources resource);
};
