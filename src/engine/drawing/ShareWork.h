#pragma once

#include <functional>

/// Does the work for every number below `count`, by all of the device's processors, and returns
/// when it is done. It must not throw.
void ShareWork(int count, const std::function<void(int)>& work);
