#include "core/MonoSingleton.h"

#include "diagnostics/VNOutput.h"
#include "engine/language/Format.h"
#include "engine/language/TypeName.h"

void DestroyDuplicate(Component& duplicate, const std::type_info& type, bool report) {
  if (report) {
    VNOutput::LogError(
        Format("Can only have one instance of singleton type {0} - Deleting this one :: {1}",
               TypeName(type), duplicate.Name()));
  }
  duplicate.Destroy();
}
