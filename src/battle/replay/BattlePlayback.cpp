/*
 * Runs a battle's timeline at a chosen speed and shows the moment it has reached. `Prepare` lets
 * the builder fill the timeline, waves and bookmarks, then seeks to the start; it has to run
 * before any seek, which uses `timeline_` unchecked. After that, time moves either by the steps of
 * `OnUpdate` or by `SeekTo`, and both end in `ShowMoment`, which writes clock, troops and progress
 * to the bindables. A moved slider is only noted in `wanted_`, and `OnUpdate` jumps there later.
 */
#include "battle/replay/BattlePlayback.h"

#include <algorithm>
#include <array>

#include "battle/replay/EffectStates.h"
#include "core/scenes/ObjectUtils.h"
#include "definitions/GameDefinitions.h"
#include "engine/animation/Animator.h"
#include "engine/animation/SkeletalAnimation.h"
#include "engine/objects/RectTransform.h"
#include "engine/platform/Clock.h"
#include "engine/widgets/Text.h"
#include "enums/GlobalSettings.h"
#include "enums/Stats.h"
#include "ui/pages/TutorialFacts.h"

MEMBERS(TimelineBookmarkIcon, textComponent, offsetPosition, offsetScale)
MEMBERS(BattlePlayback, stage, field, playButtonsRoot, timelineRoot, ownMonsterDeathBookmark,
        foesMonsterDeathBookmark, roundMarker, siegeMarker, deathMarkerWidth, IsPlaying, IsFinished,
        PlaybackSpeedMultiplier, Speed, PlaybackProgressScale, Time, Length, AttackerTroops,
        DefenderTroops, AttackerTroopsAtFirst, DefenderTroopsAtFirst, AttackerPart, DefenderPart,
        OnPlayPressed, OnPlaySpeedPressed, OnPlaybackToggle, OnTimelineValueChanged,
        OnResultPressed)

namespace {

using Kind = BattleBookmark::Kind;

/// In the order in which the button leads through them.
constexpr std::array kSpeeds = {GlobalSettings::AnimationPlaybackSpeedScaleNormal,
                                GlobalSettings::AnimationPlaybackSpeedScaleFast,
                                GlobalSettings::AnimationPlaybackSpeedScaleSlow};

// Numbers count from 1, so 2 reads `kSpeeds[1]`, the fast one; `at` throws for a number outside 1
// to 3.
float SpeedOf(int number) {
  return GameDefinitions::GlobalSettingAsFloat(kSpeeds.at(std::size_t(number - 1)));
}

std::string Clocked(float seconds) {
  const int whole = ToInt(seconds);
  return Format("{0}:{1:D2}", whole / 60, whole % 60);
}

bool IsDeath(Kind kind) {
  return kind == Kind::AttackerMonsterDeath || kind == Kind::DefenderMonsterDeath;
}

}  // namespace

// `End` comes first, so a battle may be prepared on top of another. The first troop count becomes
// the total, and the closing `SeekTo` counts again, which sets the parts against these totals
// instead of the last battle's.
void BattlePlayback::Prepare(const std::vector<Ref<BattleLog>>& logs) {
  End();
  stage->SetSlowMotion = [this](bool isSlow) { isSlow_ = isSlow; };
  timeline_ = std::make_unique<BattleAnimationStateMachine>();
  BattleTimelineBuilder builder(*stage, *field);
  duration_ = builder.Build(logs, *timeline_);
  waves_ = std::move(builder.Waves);
  bookmarks_ = std::move(builder.Bookmarks);
  // Needs the duration, waves and bookmarks from the lines above.
  AddMarks();
  ChooseSpeed(1);
  Length = Clocked(duration_);
  CountTroops();
  AttackerTroopsAtFirst = *AttackerTroops;
  DefenderTroopsAtFirst = *DefenderTroops;
  SeekTo(0);
}

// Everything is read out beforehand, because `End` clears the waves with their logs and stops
// playing, and `Prepare` goes back to speed 1 and the first moment. A slider jump that still waits
// is dropped.
void BattlePlayback::Rearrange(const std::function<void()>& arrange) {
  const float moment = PlaybackProgressScale;
  const int speed = PlaybackSpeedMultiplier;
  const bool wasPlaying = IsPlaying;
  std::vector<Ref<BattleLog>> logs;
  for (const BattleWave& wave : waves_) logs.push_back(wave.Log);
  End();
  arrange();
  Prepare(logs);
  ChooseSpeed(speed);
  SeekTo(moment);
  SetPlaying(wasPlaying);
}

void BattlePlayback::End() {
  SetPlaying(false);
  if (timeline_) timeline_->Reset();
  timeline_.reset();
  waves_.clear();
  bookmarks_.clear();
  RemoveMarks();
  field->Clear();
  wanted_.reset();
  // A battle left during a slow blow would otherwise hand its slow motion to the next one.
  isSlow_ = IsFinished = false;
}

void BattlePlayback::OnUpdate() {
  if (!timeline_) return;
  // Marks are placed in units of the line's width, so a new width needs new ones.
  if (LineWidth() != markedWidth_) AddMarks();
  const float delay =
      GameDefinitions::GlobalSettingAsFloat(GlobalSettings::AnimationTimelineNavigationDelayTime);
  // Each movement of the slider renews `wantedSince_`, so a drag causes one jump, once the slider
  // has rested. `wanted_` is emptied before the jump, or `ShowMoment` would leave the progress
  // unwritten. This stands before the check for playing, so that it works while paused too.
  if (wanted_ && Clock::RealTime() - wantedSince_ > delay) {
    return SeekTo(*std::exchange(wanted_, std::nullopt));
  }
  if (!IsPlaying || TutorialFacts::AwaitsPlayer()) return;
  // Of a battle that stood still for longer, the player misses nothing.
  constexpr float kLongestStep = 0.25f;
  // After a frame of 2 seconds the battle goes on by 0.25 times the speed.
  timeline_->Update(std::min(Clock::DeltaTime(), kLongestStep) * SpeedNow());
  ShowMoment();
  if (timeline_->IsFinished()) SetPlaying(false);
}

float BattlePlayback::SpeedNow() const {
  const float chosen = SpeedOf(PlaybackSpeedMultiplier);
  if (!isSlow_) return chosen;
  const float slow =
      GameDefinitions::GlobalSettingAsFloat(GlobalSettings::AnimationPlaybackSpeedScaleSlowMotion);
  return std::max(slow, slow * chosen);
}

void BattlePlayback::SeekTo(float part) {
  timeline_->SeekTo(part * duration_);
  ShowMoment();
}

void BattlePlayback::ShowMoment() {
  for (const BattleWave& wave : waves_) {
    for (const Ref<BattleTeam>& team : {wave.Attackers, wave.Defenders}) {
      for (const auto& [place, slot] : team->Slots) Breathe(*slot);
    }
  }
  CountTroops();
  IsFinished = timeline_->IsFinished();
  // The timeline may run past the predicted duration; the clock and the slider stop there.
  const float elapsed = std::min(timeline_->GetElapsed(), duration_);
  Time = Clocked(elapsed);
  if (wanted_) return;  // the player holds the slider
  // Writing the progress may call `OnTimelineValueChanged`; the flag keeps that from being taken
  // for the player's hand.
  isShowingProgress_ = true;
  PlaybackProgressScale = duration_ > 0 ? elapsed / duration_ : 0;
  isShowingProgress_ = false;
}

/// Who stands idle breathes with the timeline, so that he stands alike whenever it comes by.
void BattlePlayback::Breathe(const BattleGridSlot& slot) const {
  if (!slot.Figure) return;
  // The low three bits of the place shift the cycle by eighths, so that neighbours don't move in
  // step: place 10 gives 2 / 8, a quarter of a cycle.
  const float own = float(std::int32_t(slot.Place) & 7) / 8;
  if (const auto skeleton = slot.Figure->Get<SkeletalAnimation>()) {
    // Held in seconds here, but in cycles for the animator below, hence the division by its length
    // there. Animations that don't loop are left alone.
    if (skeleton->loops) HoldAt(*skeleton, own * skeleton->Length() + timeline_->GetElapsed());
    return;
  }
  const auto figure = slot.Figure->Get<Animator>();
  if (!figure || !figure->ActiveAndEnabled() || !figure->State().loops) return;
  HoldAt(*figure, figure->State().hash, own + timeline_->GetElapsed() / figure->State().length);
}

void BattlePlayback::CountTroops() {
  const auto count = [](const BattleTeam& team) {
    float troops = 0;
    for (const auto& [place, slot] : team.Slots) {
      if (!slot->IsBuilding) troops += slot->OccupantBindings->Stats[Stats::TroopCount];
    }
    return troops;
  };
  float defenders = 0;
  for (const BattleWave& wave : waves_) defenders += count(*wave.Defenders);
  // Attackers are counted in the first wave only, while defenders are summed over all waves.
  AttackerTroops = waves_.empty() ? 0 : count(*waves_.front().Attackers);
  DefenderTroops = defenders;
  // Whoever was healed may have more than he came with.
  AttackerPart = std::min(1.0f, AttackerTroops / std::max(1.0f, *AttackerTroopsAtFirst));
  // Where nobody stood at first, the divisor is 1 and the part 0, instead of a division by zero.
  DefenderPart = std::min(1.0f, DefenderTroops / std::max(1.0f, *DefenderTroopsAtFirst));
}

void BattlePlayback::OnPlayPressed() {
  if (!timeline_) return;
  // At the end, the button starts the battle over.
  if (timeline_->IsFinished()) SeekTo(0);
  SetPlaying(!IsPlaying);
}

void BattlePlayback::OnPlaySpeedPressed() {
  // Leads from 1 to 2 to 3 and back: 3 % 3 + 1 is 1.
  ChooseSpeed(PlaybackSpeedMultiplier % int(kSpeeds.size()) + 1);
}

void BattlePlayback::ChooseSpeed(int number) {
  PlaybackSpeedMultiplier = number;
  const float normal = SpeedOf(1);
  // The label is relative to normal speed: a normal of 1.5 and a fast of 3 show "2×".
  Speed = ToText(normal > 0 ? SpeedOf(number) / normal : 1) + "×";
}

void BattlePlayback::OnPlaybackToggle() {
  playButtonsRoot->SetActive(!playButtonsRoot->ActiveSelf());
}

// Only notes the wish; `OnUpdate` carries it out after the delay. The button for the result takes
// this way too.
void BattlePlayback::OnTimelineValueChanged(float value) {
  if (isShowingProgress_) return;
  wanted_ = value;
  wantedSince_ = Clock::RealTime();
}

// Marks

/// Falls of the same side are counted by the first mark; where both sides lose somebody, each has
/// half a mark.
std::vector<BattlePlayback::Mark> BattlePlayback::Merge(std::vector<Mark> marks, float closest) {
  // The loop compares with the latest group only, which needs marks in order of place.
  std::ranges::stable_sort(marks, {}, &Mark::x);
  std::vector<Mark> merged;
  std::size_t first = 0, other = 0;  // the marks at the present place, one past their index
  for (Mark& mark : marks) {
    if (!IsDeath(mark.kind)) {
      merged.push_back(mark);
      continue;
    }
    // Measured from the group's first mark, not from the one before: with 110 as the limit, falls
    // at 0, 100 and 200 make two groups, the second at 200. Rounds and sieges in between don't end
    // a group.
    if (first == 0 || mark.x - merged[first - 1].x >= closest) {
      merged.push_back(mark);
      first = merged.size();
      other = 0;
    } else if (mark.kind == merged[first - 1].kind) {
      ++merged[first - 1].count;
    } else if (other != 0) {
      ++merged[other - 1].count;
    } else {
      // The first fall of the other side moves to the group's place, and both become halves; its
      // later falls count on this second half.
      mark.x = merged[first - 1].x;
      mark.isHalf = merged[first - 1].isHalf = true;
      merged.push_back(mark);
      other = merged.size();
    }
  }
  return merged;
}

void BattlePlayback::SpreadOut(std::vector<Mark>& marks, float end) {
  constexpr float kMark = 32, kDamage = 44;  // which stands before the mark of a siege
  // Sorted again, as a second half may have taken a place before a round that was added earlier.
  std::ranges::stable_sort(marks, {}, &Mark::x);
  std::vector<float> apart(marks.size());  // from the one before
  for (std::size_t i = 1; i < marks.size(); ++i) {
    const Mark &before = marks[i - 1], &mark = marks[i];
    const bool isPair = before.isHalf && mark.isHalf && before.x == mark.x;
    apart[i] = isPair ? 0 : mark.kind == Kind::Siege ? kMark + kDamage : kMark;
  }
  // Pushes marks to the right until each has its distance; the next loop goes backwards and pulls
  // them inside the end. With an end of 100, rounds at 90 and 95 become 90 and 122, then 68 and
  // 100.
  for (std::size_t i = 1; i < marks.size(); ++i) {
    marks[i].x = std::max(marks[i].x, marks[i - 1].x + apart[i]);
  }
  for (std::size_t i = marks.size(); i-- > 0;) {
    marks[i].x = std::min(marks[i].x, end);
    end = marks[i].x - apart[i];
  }
}

float BattlePlayback::LineWidth() const { return timelineRoot->GetTransform().AsRect()->Size().x; }

void BattlePlayback::RemoveMarks() {
  for (const Handle<SceneObject>& mark : std::exchange(marks_, {})) {
    if (mark) mark->Destroy();
  }
}

void BattlePlayback::AddMarks() {
  RemoveMarks();
  const float width = markedWidth_ = LineWidth();
  std::vector<Mark> marks;
  for (const BattleBookmark& bookmark : bookmarks_) {
    // A siege stands at the very end, others where their step ends: 30 seconds into 120, on a line
    // of 800, is 200.
    const float part =
        bookmark.kind == Kind::Siege ? 1 : bookmark.after->PredictedAbsoluteEndTime() / duration_;
    marks.push_back({bookmark.kind, width * std::min(1.0f, part)});
  }
  const bool isOwnAttack = waves_.empty() || !waves_.front().Attackers->IsFoe;
  const auto& attackers = isOwnAttack ? ownMonsterDeathBookmark : foesMonsterDeathBookmark;
  const auto& defenders = isOwnAttack ? foesMonsterDeathBookmark : ownMonsterDeathBookmark;
  // Indexed by `Kind`, so the order has to follow its values.
  const Handle<TimelineBookmarkIcon> prefabs[] = {attackers, defenders, roundMarker, siegeMarker};
  float siegeDamage = 0;
  for (const BattleWave& wave : waves_) siegeDamage += wave.Log->Stats[Stats::SiegeDamage];
  marks = Merge(std::move(marks), deathMarkerWidth);
  // Only after merging, since spreading first would pull apart falls that belong together.
  SpreadOut(marks, width);
  for (const Mark& mark : marks) {
    const Handle<TimelineBookmarkIcon>& prefab = prefabs[std::size_t(mark.kind)];
    if (!prefab) continue;
    TimelineBookmarkIcon& icon = ObjectUtils::SpawnPrefab(*prefab, &timelineRoot->GetTransform());
    marks_.push_back(&icon.Object());
    icon.Object().SetActive(true);
    RectTransform& place = *icon.GetTransform().AsRect();
    place.anchoredPosition =
        Vector2{mark.x, 0} + (mark.isHalf ? icon.offsetPosition.XY() : Vector2{});
    if (mark.isHalf) place.SetLocalScale(icon.offsetScale);
    if (!icon.textComponent) continue;
    if (mark.kind == Kind::Siege) icon.textComponent->text = ToText(siegeDamage, "N0");
    // A single fall keeps the text of its prefab.
    if (mark.count > 1) icon.textComponent->text = ToText(mark.count);
  }
}
