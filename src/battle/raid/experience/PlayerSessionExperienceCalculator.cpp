/*
 * Turns what a player did in a raid into experience. CalculateExperience must run first: it fills
 * a count and an experience for each activity from the statistics and the settings. The group
 * methods then add these up as survival, healing, looting, battle and mobility; the total adds the
 * five groups, and the bonus is a share of that total. Each activity is rounded up on its own
 * before the sums, and the sums are made in 64 bits and brought back into the range of int32_t.
 */
#include "battle/raid/experience/PlayerSessionExperienceCalculator.h"

#include <algorithm>
#include <cmath>

#include "battle/raid/experience/PlayerSessionStatistics.h"
#include "core/values/MathUtils.h"
#include "engine/base/Numeric.h"
#include "meta/experience/LevelProgressSettingsData.h"

namespace battle {

namespace {

template <class... Activities>
int32_t Sum(const Activities&... activities) {
  // The int64_t zero at the start makes every addition a 64-bit one, so large activities can't
  // overflow before the result is limited.
  return core::MathUtils::Saturate<int32_t>((int64_t{0} + ... + activities.Experience));
}

}  // namespace

int32_t PlayerSessionExperienceCalculator::ExperienceOf(float amount, float multiplier) {
  // 3 at a multiplier of 0.5 is 1.5 and gives 2; even a product of 0.2 gives 1.
  return engine::TruncToInt32(std::ceil(amount * multiplier));
}

int32_t PlayerSessionExperienceCalculator::GetExperienceForPlayerLevel(const meta::LevelProgressSettingsData& settings,
                                                                       int32_t level) {
  // Both ends of a range belong to it. If ranges overlap, the first in the settings wins.
  const auto found = std::ranges::find_if(settings.ExpPerHumanPlayerLevel, [level](const auto& range) {
    return range.LevelFrom <= level && level <= range.LevelTill;
  });
  return found == settings.ExpPerHumanPlayerLevel.end() ? 0 : found->Experience;
}

void PlayerSessionExperienceCalculator::CalculateExperience(const PlayerSessionStatistics& statistics,
                                                            const meta::LevelProgressSettingsData& settings,
                                                            float survivedSeconds) {
  // The sum is multiplied and rounded once, not for each kill: two kills worth 5 at a multiplier
  // of 0.25 give 2.5, so 3, while rounding each would give 4.
  int64_t humans = 0;
  for (const int32_t level : statistics.HumanPlayersKilledLevel) humans += GetExperienceForPlayerLevel(settings, level);
  // Counts all kills, also those whose level has no range and adds no experience.
  HumanPlayersKilled = {static_cast<int32_t>(statistics.HumanPlayersKilledLevel.size()),
                        ExperienceOf(static_cast<float>(humans), settings.ExpHumanPlayerMultiplier)};

  int64_t bots = 0;
  for (const int32_t experience : statistics.AIPlayersKilledExperience) bots += experience;
  AIPlayersKilled = {static_cast<int32_t>(statistics.AIPlayersKilledExperience.size()),
                     ExperienceOf(static_cast<float>(bots), settings.ExpAIPlayerMultiplier)};

  float pickedUp = 0;
  for (const auto& [itemId, item] : statistics.ItemsPickedUpExperience) {
    if (item.Quantity == 0 || item.PickUpExperience == 0) continue;
    // Counts entries, not pieces: 3 pieces worth 2 each add 1 to the count and 6 to the sum. The
    // count goes on from its present value, so use a fresh calculator for each calculation.
    ++ItemsPickedUp.Count;
    pickedUp += item.PickUpExperience * static_cast<float>(item.Quantity);
  }
  ItemsPickedUp.Experience = ExperienceOf(pickedUp, settings.ExpPickedUpItemMultiplier);

  float tookOut = 0;
  for (const auto& [itemId, item] : statistics.ItemsTookOutExperience) {
    if (item.Quantity != 1 || item.PickUpExperience == 0) continue;  // stacks give no experience
    ++ItemsTookOut.Count;
    tookOut += item.TakeOutExperience;
  }
  ItemsTookOut.Experience = ExperienceOf(tookOut, settings.ExpTookOutItemMultiplier);

  const auto counted = [](int32_t count, float each) {
    return ActivityExperience{count, ExperienceOf(static_cast<float>(count), each)};
  };
  // Rounds twice, first the amount and then the product: 12.1 seconds at 2 each count as 13 and
  // give 26, not 25.
  const auto measured = [&](float amount, float each) {
    return counted(engine::TruncToInt32(std::ceil(amount)), each);
  };
  ItemsInspected = counted(statistics.ItemsInspectedCount, settings.ExpPerInspectedContainer);
  HealthRestore = measured(statistics.HealthRestoreCount, settings.ExpPerHealthRestore);
  JammedRestore = counted(statistics.JammedRestoreCount, settings.ExpPerJammedRestore);
  DisabledRestore = counted(statistics.DisabledRestoreCount, settings.ExpPerDisabledRestore);
  LeakingRestore = counted(statistics.LeakingRestoreCount, settings.ExpPerLeakingRestore);
  JammedCause = counted(statistics.JammedCauseCount, settings.ExpPerJammedCause);
  DisabledCause = counted(statistics.DisabledCauseCount, settings.ExpPerDisabledCause);
  LeakingCause = counted(statistics.LeakingCauseCount, settings.ExpPerLeakingCause);
  SurviveTime = measured(survivedSeconds, settings.ExpPerSurvivedSecond);
  SprintTime = measured(statistics.SprintTime, settings.ExpPerSprintedSecond);
}

int32_t PlayerSessionExperienceCalculator::SurviveExperience() const {
  return SurviveTime.Experience;
}
int32_t PlayerSessionExperienceCalculator::HealingExperience() const {
  // Repairing a jammed, disabled or leaking state counts as healing; causing one counts as battle.
  return Sum(HealthRestore, JammedRestore, DisabledRestore, LeakingRestore);
}
int32_t PlayerSessionExperienceCalculator::LootingExperience() const {
  return Sum(ItemsInspected, ItemsPickedUp, ItemsTookOut);
}
int32_t PlayerSessionExperienceCalculator::BattleExperience() const {
  return Sum(HumanPlayersKilled, AIPlayersKilled, JammedCause, DisabledCause, LeakingCause);
}
int32_t PlayerSessionExperienceCalculator::MobilityExperience() const {
  return SprintTime.Experience;
}

int32_t PlayerSessionExperienceCalculator::CalculateTotalEarnedExperience() const {
  // The groups are already limited, but five of them can still exceed int32_t together, so the
  // first is widened before the additions.
  return core::MathUtils::Saturate<int32_t>(int64_t{SurviveExperience()} + HealingExperience() + LootingExperience() +
                                            BattleExperience() + MobilityExperience());
}

int32_t PlayerSessionExperienceCalculator::CalculateExperienceBonus(float multiplier) const {
  // Returns the bonus alone, without the total: 1000 at a multiplier of 0.5 gives 500.
  return ExperienceOf(static_cast<float>(CalculateTotalEarnedExperience()), multiplier);
}

}  // namespace battle
