#pragma once

#include "world/News.h"

/// While it is there, the server tells what has changed after it has acknowledged the request.
struct LateNews {
  LateNews() { News::delay = 50; }
  ~LateNews() { News::delay = before; }
  const int before = News::delay;
};
