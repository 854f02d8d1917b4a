/*
 * Hides the part of a laid-out text that has not been typed yet. The task Type raises shown_ step
 * by step and marks the vertices as changed, whereupon ModifyMesh drops the triangles of all later
 * units. A new text or enabling starts over, while ShowAllText ends the task and lifts the limit.
 */
#include "ui/widgets/AutoType.h"

#include "engine/drawing/Triangles.h"
#include "engine/language/Utf16.h"
#include "engine/objects/Members.h"
#include "engine/widgets/Button.h"

MEMBERS(AutoType, lettersPerFrame, delayedStart, speedUpButton, onStart, onComplete,
        SetCurrentUIText, ShowAllText)

namespace {

/// Where each letter ends, in 16-bit units. Tags belong to the letter after them.
std::vector<int> LetterEnds(std::string_view text) {
  std::vector<int> ends;
  int at = 0;
  bool inTag = false;
  for (const Character& character : Characters(text)) {
    at += character.Units();
    // The tag is closed only after the push, so '>' is no letter either: "a<b>c" gives 1 and 5.
    inTag |= character.code == '<';
    if (!inTag) ends.push_back(at);
    inTag &= character.code != '>';
  }
  return ends;
}

}  // namespace

Text& AutoType::Target() const { return *Object().Get<Text>(); }

void AutoType::OnEnable() {
  MeshEffect::OnEnable();
  // This comes before typing starts, so that a text set by a listener is the one typed.
  onStart();
  if (speedUpButton) Listen(speedUpButton->onClick, &AutoType::ShowAllText);
  StartTyping();
}

void AutoType::OnDisable() {
  StopAllTasks();
  MeshEffect::OnDisable();
}

void AutoType::SetCurrentUIText(const std::string& text) {
  Target().text = text;
  if (ActiveAndEnabled()) StartTyping();
}

void AutoType::ShowAllText() {
  StopAllTasks();
  shown_ = std::numeric_limits<int>::max();
  MarkVerticesChanged();
  onComplete();
}

void AutoType::StartTyping() {
  StopAllTasks();
  shown_ = 0;
  MarkVerticesChanged();
  StartTask(Type());
}

Task AutoType::Type() {
  const Text& target = Target();
  co_await Until([&] { return !target.text->empty(); });
  co_await Seconds(delayedStart);
  const std::vector<int> ends = LetterEnds(*target.text);
  // At least 1, or the loop below would not advance.
  const std::size_t step = std::size_t(std::max(lettersPerFrame, 1));
  // Seven letters at 3 a frame show 3, then 6; the rest comes with ShowAllText, along with any
  // tags after the last letter.
  for (std::size_t letter = step; letter < ends.size(); letter += step) {
    shown_ = ends[letter - 1];
    MarkVerticesChanged();
    co_await NextFrame();
  }
  ShowAllText();
}

void AutoType::ModifyMesh(Triangles& mesh) {
  // Every unit has four vertices, and again in each copy that an outline has made.
  const int all = static_cast<int>(Target().Layout().triangles.vertices.size());
  // With 40 vertices in the layout, vertex 53 is vertex 13 of the second copy and belongs to unit
  // 3, hidden until shown_ is 4.
  std::erase_if(mesh.indices, [&](int vertex) { return Enabled() && vertex % all / 4 >= shown_; });
}
