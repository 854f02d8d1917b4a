// Quests: what the player has built, learned and done completes them. Timed sets count from their
// beginning, and begin anew when the client expects it.
#include <algorithm>
#include <cstdlib>

#include "engine/language/CRCUtils.h"
#include "enums/GlobalSettings.h"
#include "enums/InterstitialTypes.h"
#include "enums/PrerequisiteTypes.h"
#include "enums/QuestSets.h"
#include "enums/Resources.h"
#include "protocol/Definitions.h"
#include "protocol/Heroes.h"
#include "protocol/Quests.h"
#include "world/game/GameSettings.h"
#include "world/game/Interstitials.h"
#include "world/game/Players.h"
#include "world/game/Progress.h"
#include "world/game/Stock.h"

namespace {

using Client = PacketServer::Client;

constexpr std::int64_t kSecond = 1000, kHour = 3600 * kSecond, kDay = 24 * kHour;

// Holds a Task for each quest of the sets that have begun. Begin fills a set, Update counts the
// tasks each second after Progress has counted the deeds, and Claim pays out what is complete. The
// Tharnum set begins once and runs on, the others are replaced by Renew.
class QuestLog {
 public:
  explicit QuestLog(LocalWorld& world)
      : world_(world),
        progress_(world.Shared<Progress>()),
        me_(world.Shared<Players>().Me()),
        definitions_(world.Read<Server::UpdateGameDefinitions>("definitions")) {
    Begin(QuestSets::Tharnum);
    for (const Server::QuestSetDefinition& set : definitions_.questSets) {
      if (set.questSet == QuestSets::Tharnum) continue;
      Begin(set.questSet);
      Renew(set);
    }
    progress_.watchers.push_back([this] { Update(); });
  }

  void TellAll(Client& client) const {
    client.Push(Server::UpdateQuestState{.quests = In(QuestSets::Tharnum)});
    for (const Server::QuestSetDefinition& set : definitions_.questSets) {
      if (set.questSet == QuestSets::Tharnum) continue;
      client.Push(Server::UpdateDailyQuests{.quests = In(set.questSet), .set = set.questSet});
    }
  }

  void Claim(Client& client, const Server::RequestClaimQuest& request) {
    const auto open = std::ranges::find_if(all_, [&](const Task& task) {
      return task.quest.questId == request.quest->questId && task.quest.completed &&
             !task.quest.claimed;
    });
    // Being complete is not enough: the Vip and Alliance sets also need the player to qualify at
    // the moment of claiming.
    if (open == all_.end() || !IsOpenToPlayer(open->set)) {
      throw std::runtime_error("nothing to collect");
    }
    Stock& stock = world_.Shared<Stock>();
    for (const Server::QuestRewardDefinition& reward : open->definition->rewards) {
      // The castle level is the one noted when the quest was completed. A reward of 100 with a
      // bonus of 10 and a multiplier of 1.5 gives 165.
      const float scale = reward.scaleWithCastleLevel ? ScaleAt(open->quest.castleLevel) : 1;
      const std::int64_t amount = reward.amount + BonusOn(reward);
      stock.Give({{.type = reward.type, .amount = std::int64_t(scale * float(amount))}});
    }
    stock.Push(client);
    open->quest.claimed = true;
    client.Push(Server::UpdateQuestState{.quests = {open->quest}});
  }

 private:
  struct Task {
    // Points into definitions_, which must therefore stay unchanged as long as there are tasks.
    const Server::QuestDefinition* definition;
    QuestSets set;
    int before;  // what was there when the quest began, and does not count
    Server::Quest quest;
  };

  static QuestSets SetOf(const Server::QuestDefinition& quest) {
    // A quest without a set of its own belongs to Tharnum.
    return quest.set == QuestSets() ? QuestSets::Tharnum : quest.set;
  }
  std::vector<Server::Quest> In(QuestSets set) const {
    std::vector<Server::Quest> quests;
    for (const Task& task : all_) {
      if (task.set == set) quests.push_back(task.quest);
    }
    return quests;
  }
  bool IsOpenToPlayer(QuestSets set) const {
    if (set == QuestSets::Vip) return me_.vipState->endDate > LocalWorld::Now();
    return set != QuestSets::Alliance || !me_.allianceId.empty();
  }
  /// Heroes may learn more from the same deed.
  std::int64_t BonusOn(const Server::QuestRewardDefinition& reward) const {
    const double percent = world_.Shared<GameSettings>()[GlobalSettings::HeroXPBonus];
    if (reward.type != Resources::HeroXP || percent <= 0) return 0;
    // Rounded down but at least 1: 10 percent of 5 give 1, of 25 give 2.
    return std::max<std::int64_t>(1, std::int64_t(double(reward.amount) * percent / 100));
  }
  float ScaleAt(int castleLevel) const {
    const auto tier = std::ranges::find(definitions_.questRewardTiers, castleLevel,
                                        &Server::QuestRewardTierDefinition::castleLevel);
    // A castle level without a tier scales the reward to 0.
    return tier == definitions_.questRewardTiers.end() ? 0 : tier->multiplier;
  }

  void Begin(QuestSets set) {
    // The set's last round goes, along with rewards that weren't collected.
    std::erase_if(all_, [&](const Task& task) { return task.set == set; });
    for (const Server::QuestDefinition& quest : definitions_.quests) {
      if (SetOf(quest) != set) continue;
      // Timed sets count from here: with 7 upgrades done already, a quest for 3 is complete at 10.
      // Tharnum quests count what was there before, too.
      const int before = set == QuestSets::Tharnum ? 0 : progress_.Of(*quest.condition);
      all_.push_back({&quest,
                      set,
                      before,
                      {.questId = quest.questId,
                       .target = Progress::Target(*quest.condition),
                       .castleLevel = me_.heroInfo->castleLevel,
                       ._id = "q" + std::to_string(++begun_)}});
      // A quest may be met from its beginning. Such a one is complete without an interstitial,
      // which only Update adds.
      Count(all_.back());
    }
  }
  /// When the client shows that time to be up: each player has a delay of his own after the hour.
  void Renew(const Server::QuestSetDefinition& set) {
    const std::int64_t now = LocalWorld::Now(), period = set.durationHours * kHour;
    // The remainder comes first, so that abs gets a small number: the smallest int has no positive
    // counterpart. That leaves 0 to 3599 seconds.
    const int delay = std::abs(CRCUtils::GenerateInt(me_.playerId) % 3600);
    // With a start hour of 0, a period of 8 hours and a delay of 600 seconds, rounds begin at
    // 00:10, 08:10 and 16:10, so at 10:00 the next is 16:10. The period must be above 0 for the
    // search to end.
    std::int64_t next = now - now % kDay + set.startHour * kHour + delay * kSecond;
    while (next <= now) next += period;
    // The reference stays good because the set lies in definitions_.
    world_.game.After(std::chrono::milliseconds(next - now), [this, &set] {
      Begin(set.questSet);
      world_.game.Tell(Server::UpdateDailyQuests{.quests = In(set.questSet), .set = set.questSet});
      Renew(set);
    });
  }

  /// Whether something has changed. What is complete stays so.
  bool Count(Task& task) {
    Server::Quest& quest = task.quest;
    // This also fixes the castle level at which the quest was completed, which Claim reads for the
    // reward.
    if (quest.completed) return false;
    const int count = progress_.Of(*task.definition->condition) - task.before;
    if (quest.progress == count && count < quest.target) return false;
    // Progress stops at the target: 12 done of 10 show as 10.
    quest.progress = std::min(count, quest.target);
    quest.completed = count >= quest.target;
    quest.castleLevel = me_.heroInfo->castleLevel;
    return true;
  }
  void Update() {
    Server::UpdateQuestState update;
    for (Task& task : all_) {
      if (!Count(task)) continue;
      update.quests.push_back(task.quest);
      // Count reports a completion once, so the interstitial is added once.
      if (task.quest.completed && task.definition->interstitialType != InterstitialTypes()) {
        world_.Shared<Interstitials>().Add(
            {.type = task.definition->interstitialType,
             .questCompletionData = Server::QuestCompletionInterstitialData{task.quest}});
      }
    }
    if (!update.quests.empty()) world_.game.Tell(update);
  }

  LocalWorld& world_;
  Progress& progress_;
  const Server::Player& me_;
  const Server::UpdateGameDefinitions definitions_;
  std::vector<Task> all_;
  int begun_ = 0;
};

const LocalWorld::Answers quests([](LocalWorld& world) {
  const auto log = std::make_shared<QuestLog>(world);
  world.initialState.push_back(std::bind_front(&QuestLog::TellAll, log));
  world.game.On<Server::RequestClaimQuest>(std::bind_front(&QuestLog::Claim, log));
});

}  // namespace
