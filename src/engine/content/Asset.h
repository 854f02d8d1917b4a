#pragma once

#include <string>

#include "engine/values/Handle.h"

/// Something that content provides and many share: a picture, a template, a sound. The asset store
/// owns it.
class Asset : public Trackable {
 public:
  virtual ~Asset() = default;

  /// Whether anybody holds a handle to it.
  virtual bool InUse() const { return LifeOf()->holders > 1; }

  std::string name;
};
