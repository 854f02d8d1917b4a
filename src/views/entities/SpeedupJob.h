#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/language/DateTime.h"
#include "engine/values/Ref.h"
#include "net/PlayerOrder.h"

class Entity;
class GuiPageParameters;
enum class ResourceClasses : std::int32_t;
enum class Resources : std::int32_t;

/// Something that takes its time, and that the player may shorten by items.
class SpeedupJob : public std::enable_shared_from_this<SpeedupJob> {
 public:
  struct State {
    std::string Name;
    std::int32_t Picture = 0;  // its asset id
    DateTime StartTime, EndTime;
    DateTime TimeWhenFree;  // from then on it can be ended for nothing
  };

  /// What a page was opened for; none for the parameters of others.
  static Ref<const SpeedupJob> Of(const GuiPageParameters& parameters);
  virtual ~SpeedupJob() = default;

  /// As it stands now; nothing when it is over.
  virtual std::optional<State> Now() const = 0;
  /// What is upgraded, which the player may stop; none for other jobs.
  virtual Ref<Entity> Upgraded() const { return {}; }
  /// Of the items that shorten it.
  virtual std::vector<ResourceClasses> ItemClasses() const = 0;
  /// To shorten it.
  virtual PlayerOrder Order() const = 0;
  /// The items leave the player's stock at once. Resources::InstantComplete ends the job, as soon
  /// as that is free.
  void Use(Resources item, int amount, const AckHandler& acknowledged) const;
  /// The player has done something for its end, and the server has not refused it.
  bool WasShortened() const { return timesShortened_ > 0; }

 protected:
  virtual void Request(Resources item, int amount, const AckHandler& acknowledged) const = 0;

 private:
  mutable int timesShortened_ = 0;
};
