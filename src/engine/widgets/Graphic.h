#pragma once

#include <optional>

#include "engine/drawing/Triangles.h"
#include "engine/objects/BaseHook.h"
#include "engine/objects/Property.h"
#include "engine/objects/RectTransform.h"
#include "engine/values/Event.h"

class Picture;
class ScenePainter;

/// A widget that shows something: an image or a text. Its mesh is kept until something changes.
class Graphic : public Component {
 public:
  Property<Colour> colour{this};
  /// Otherwise touches go through it to what lies behind.
  bool catchesTouches = true;
  /// Multiplies the colours of this and all widgets below. Buttons and the like show their state
  /// with it.
  Colour tint;

  /// The mesh is made again before it is next drawn. Tells the listeners at once.
  void MarkVerticesChanged();
  Event<> VerticesChanged;

  /// The size that a layout should give it; nothing when any will do. The height is that for its
  /// present width.
  virtual std::optional<float> PreferredWidth() const { return {}; }
  virtual std::optional<float> PreferredHeight() const { return {}; }
  /// Takes another line where it gets less width than it asks for.
  virtual bool Wraps() const { return false; }

  /// How its canvas draws.
  struct Pass {
    ScenePainter& painter;
    Colour tint;
    bool onWholePixels = false;
    float pixelsPerUnit = 1;
  };
  void Draw(const Pass& pass);

 protected:
  // Those who override these call them.
  void OnEnable() override;
  void OnDisable() override;
  void OnChanged(const void*) override {
    BaseHookRuns<Graphic, "OnChanged">();
    MarkVerticesChanged();
  }

  /// Adds what it shows in its rectangle. Mesh effects change it afterwards.
  virtual void BuildMesh(Triangles& mesh, Rect area) = 0;
  /// What the mesh is filled with; null for colours alone.
  virtual const Picture* Pixels() const { return nullptr; }
  virtual bool OnWholePixels() const { return false; }

 private:
  void UpdateMesh(float pixelsPerUnit);

  Triangles mesh_;
  Rect bounds_;  // of the mesh
  Rect area_;    // that it was made for
  float pixelsPerUnit_ = 0;
  std::uint32_t placeSeen_ = 0;
  bool changed_ = true;
};
