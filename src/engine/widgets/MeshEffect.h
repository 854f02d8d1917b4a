#pragma once

#include "engine/objects/BaseHook.h"
#include "engine/objects/Component.h"

class Graphic;
struct Triangles;

/// Changes the mesh of the image or text on its object whenever that is made. Several work in the
/// order of the components.
class MeshEffect : public Component {
 public:
  /// Also called while the effect is disabled: most then leave the mesh as it is.
  virtual void ModifyMesh(Triangles& mesh) = 0;

 protected:
  /// Missing where the object shows nothing.
  Handle<Graphic> GetGraphic() const;
  /// After a change of the effect's own settings.
  void MarkVerticesChanged() const;

  // Those who override these call them.
  void OnEnable() override {
    BaseHookRuns<MeshEffect, "OnEnable">();
    MarkVerticesChanged();
  }
  void OnDisable() override {
    BaseHookRuns<MeshEffect, "OnDisable">();
    MarkVerticesChanged();
  }
};
