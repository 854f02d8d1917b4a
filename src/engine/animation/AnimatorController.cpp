/*
 * Loads animator controllers from JSON and checks them, so that playing can rely on what they
 * hold. States are read in the order of the file and triggers after them, as their targets are
 * looked up among the finished states. Lookups go by the hash of a name and take the first state
 * that matches. The loaders for tracks and events above serve the fields of a state.
 */
#include "engine/animation/AnimatorController.h"

#include "engine/animation/Playhead.h"
#include "engine/content/Assets.h"
#include "engine/content/ContentFile.h"
#include "engine/language/CRCUtils.h"
#include "engine/objects/SceneObject.h"

template <>
struct Content<std::vector<AnimationTrack>> : ContentOfValue<std::vector<AnimationTrack>> {};
template <>
struct Content<std::vector<AnimationEvent>> : ContentOfValue<std::vector<AnimationEvent>> {};

template <>
void ContentOfValue<std::vector<AnimationTrack>>::Load(std::vector<AnimationTrack>& field,
                                                       const ContentValue& value) {
  value.ForEach([&](const std::string& target, const ContentValue& keys) {
    field.emplace_back(target, keys);
  });
}

template <>
void ContentOfValue<std::vector<AnimationEvent>>::Load(std::vector<AnimationEvent>& field,
                                                       const ContentValue& value) {
  for (std::size_t i = 0; i < value.Size(); ++i) {
    const ContentValue event = value.At(i), call = event["call"];
    AnimationTarget target(call.Text(), call);
    // Events call operations; a target that can be read is a field and belongs in a track.
    if (target.IsField()) call.Fail("expected an operation");
    const FieldType* type = target.Type();
    // A type means that the operation takes an argument. Without one the argument stays an empty
    // std::any.
    if (type && !event.Has("with")) event.Fail("expected \"with\", which the operation takes");
    field.push_back({.at = float(event["at"].Number()),
                     .target = std::move(target),
                     .argument = type ? type->fresh(event["with"]) : std::any()});
  }
  // Playhead::Move and WholeLength need the events by time. The stable sort keeps those of the
  // same moment in the order of the file.
  std::stable_sort(field.begin(), field.end(),
                   [](const AnimationEvent& a, const AnimationEvent& b) { return a.at < b.at; });
}

MEMBERS(AnimatorState, loops, length, speed, like, offset, tracks, events)

namespace {

const Assets::Kind kControllers(typeid(AnimatorController), "animations", {".json"},
                                [](const ContentBytes& file) {
                                  return std::make_unique<AnimatorController>(
                                      ContentFile(file).Value());
                                });

/// Up to the last thing that happens.
float WholeLength(const AnimatorState& state) {
  // Never 0, since the length is a divisor when a playhead loops or its time is told as a share.
  float length = Playhead::kShortest;
  for (const AnimationTrack& track : state.tracks) {
    // Keys up to 3 seconds take 1.5 at a speed of 2 or -2. Event times are not divided, as they
    // count in playing time.
    length = std::max(length, track.Duration() / std::abs(state.speed));
  }
  return state.events.empty() ? length : std::max(length, state.events.back().at);
}

}  // namespace

int AnimatorState::Hash(std::string_view name) {
  return CRCUtils::GenerateInt(name, CRCUtils::Case::AsIs);
}

AnimatorController::AnimatorController(const ContentValue& value) {
  value["states"].ForEach([&](const std::string& name, const ContentValue& fields) {
    AnimatorState state{.name = name, .hash = AnimatorState::Hash(name)};
    Content<AnimatorState>::Load(state, fields);
    if (!state.like.empty()) {
      const AnimatorState* other = Find(AnimatorState::Hash(state.like));
      if (!other) fields["like"].Fail("there is no such state before this one");
      // Only the tracks are taken over, in place of any that the state lists itself. Speed, length
      // and events stay its own, so a speed of -1 makes the other state's movement run backwards.
      state.tracks = other->tracks;
    }
    // Has to come before WholeLength, which divides by the speed.
    if (state.speed == 0) fields["speed"].Fail("expected more or less than 0");
    if (state.length <= 0) state.length = WholeLength(state);
    states.push_back(std::move(state));
  });
  if (!value.Has("triggers")) return;
  Content<std::map<std::string, std::string>>::Load(triggers, value["triggers"]);
  for (const auto& [name, state] : triggers) {
    if (!Find(AnimatorState::Hash(state))) value["triggers"][name].Fail("there is no such state");
  }
}

const AnimatorState* AnimatorController::Find(int hash) const {
  for (const AnimatorState& state : states) {
    if (state.hash == hash) return &state;
  }
  return nullptr;
}
