#pragma once

#include "battle/replay/BattleTimelineBuilder.h"

class Text;

/// A mark on the timeline: somebody falls, a round begins, a building is besieged.
class TimelineBookmarkIcon : public Component {
 public:
  Handle<Text> textComponent;
  /// Of a mark that shares its place with one of the other side.
  Vector3 offsetPosition, offsetScale{0.75f, 0.75f, 0.75f};
};

/// Plays a battle's timeline: forth, to any moment, at three speeds.
class BattlePlayback : public Component {
 public:
  Handle<BattleStage> stage;
  Handle<BattleField> field;
  Handle<SceneObject> playButtonsRoot;
  Handle<SceneObject> timelineRoot;  ///< as wide as the battle is long
  Handle<TimelineBookmarkIcon> ownMonsterDeathBookmark, foesMonsterDeathBookmark, roundMarker,
      siegeMarker;
  /// Falls that lie closer together share a mark.
  float deathMarkerWidth = 110;

  Bindable<bool> IsPlaying;
  Bindable<bool> IsFinished;  ///< the last moment is shown
  Bindable<int> PlaybackSpeedMultiplier;
  Bindable<std::string> Speed;            ///< "2×"
  Bindable<float> PlaybackProgressScale;  ///< from 0 to 1
  Bindable<std::string> Time, Length;     ///< "0:24"
  /// How many each side has at this moment, in all waves, and how many it had at first.
  Bindable<float> AttackerTroops, DefenderTroops, AttackerTroopsAtFirst, DefenderTroopsAtFirst;
  Bindable<float> AttackerPart, DefenderPart;  ///< of these, from 0 to 1

  /// Puts the fighters into their places and stands at the first moment.
  void Prepare(const std::vector<Ref<BattleLog>>& logs);
  /// Lets the places on the field be moved, and goes on at the same moment.
  void Rearrange(const std::function<void()>& arrange);
  /// Everything goes back to where it was before.
  void End();

  // For the buttons
  void OnPlayPressed();
  void OnPlaySpeedPressed();
  void OnPlaybackToggle();
  void OnTimelineValueChanged(float value);
  void OnResultPressed() { OnTimelineValueChanged(1); }

  void SetPlaying(bool isPlaying) { IsPlaying = isPlaying; }
  const std::vector<BattleWave>& Waves() const { return waves_; }

  /// Where marks stand, those that share a place as one with a count.
  struct Mark {
    BattleBookmark::Kind kind;
    float x = 0;
    int count = 1;
    bool isHalf = false;
  };
  static std::vector<Mark> Merge(std::vector<Mark> marks, float closest);
  /// Where they would cover each other, later ones move aside, but not beyond the end.
  static void SpreadOut(std::vector<Mark>& marks, float end);

 protected:
  void OnUpdate() override;

 private:
  float SpeedNow() const;
  void ChooseSpeed(int number);
  void SeekTo(float part);
  void ShowMoment();
  void Breathe(const BattleGridSlot& slot) const;
  void CountTroops();
  float LineWidth() const;
  void RemoveMarks();
  void AddMarks();

  std::unique_ptr<BattleAnimationStateMachine> timeline_;
  std::vector<BattleWave> waves_;
  std::vector<BattleBookmark> bookmarks_;
  std::vector<Handle<SceneObject>> marks_;
  float markedWidth_ = 0;  // of the timeline, for which these were made
  float duration_ = 0;
  bool isSlow_ = false, isShowingProgress_ = false;
  std::optional<float> wanted_;  // the player has moved the slider there
  double wantedSince_ = 0;
};
