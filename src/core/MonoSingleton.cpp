/*
 * Reports a surplus singleton if asked to, then destroys it; MonoSingleton's OnCreate calls this
 * when Instance is already set.
 */
#include "core/MonoSingleton.h"

#include "engine/language/Format.h"
#include "engine/platform/Log.h"
#include "engine/values/TypeName.h"

void DestroyDuplicate(Component& duplicate, const std::type_info& type, bool report) {
  if (report) {
    Log::Fault(Format("Can only have one instance of singleton type {0} - Deleting this one :: {1}",
                      TypeName(type), duplicate.Name()));
  }
  duplicate.Destroy();
}
