#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/drawing/Triangles.h"

class Font;
class Picture;

enum class TextAlignment {
  UpperLeft,
  UpperCentre,
  UpperRight,
  MiddleLeft,
  MiddleCentre,
  MiddleRight,
  LowerLeft,
  LowerCentre,
  LowerRight,
};

/// Lengths are in the widget's units.
struct TextSettings {
  std::shared_ptr<const Font> font{};  ///< none: the default font
  float size = 16;
  bool bold = false, italic = false;
  Colour colour{};
  TextAlignment alignment = TextAlignment::UpperLeft;
  bool wrap = true;      ///< breaks lines at the area's width
  bool cut = false;      ///< leaves out the lines that the area has no height for
  bool richText = true;  ///< reads the tags color, size, b and i
  float lineSpacing = 1;
  float pixelsPerUnit = 1;  ///< letters are made for this scale

  bool operator==(const TextSettings&) const = default;
};

/// A text laid out in an area with its origin at the lower left. Every index and count is in 16-bit
/// units of the given text, tags included.
class TextLayout {
 public:
  struct Line {
    int first = 0, end = 0;
    float left = 0, width = 0, bottom = 0, height = 0;
  };
  /// The foot of the gap before a unit.
  struct Caret {
    int line = 0;
    float x = 0;
  };

  TextLayout() = default;
  TextLayout(std::string_view text, const TextSettings& settings, Vector2 area);

  std::vector<Line> lines;
  float top = 0;              ///< of the first line
  float preferredWidth = 0;   ///< of the longest line if nothing wraps
  float preferredHeight = 0;  ///< of all lines, also of those left out
  bool breaksWords = false;   ///< the area is too narrow for some
  int visibleCharacters = 0;  ///< units before the first line left out
  std::vector<Caret> carets;  ///< one for each unit and one for the end

  /// Four vertices for each unit, which lie together where it shows nothing; the first is the lower
  /// left. Draw them with `picture` and Brush::snap.
  Triangles triangles;
  std::shared_ptr<const Picture> picture;

  /// Moves it to where it would stand in an area of that height, unless lines were cut.
  void MoveInto(float height, const TextSettings& settings);
  /// The unit whose caret is nearest.
  int IndexAt(Vector2 point) const;
};
