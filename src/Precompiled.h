#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/language/DateTime.h"
#include "engine/language/Format.h"
#include "engine/objects/Bindable.h"
#include "engine/objects/Component.h"
#include "engine/objects/Members.h"
#include "engine/objects/SceneObject.h"
