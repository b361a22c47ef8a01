#pragma once

#include <optional>

#include "meta/experience/IExperienceCalculator.h"
#include "meta/experience/PlayerExperienceEarned.h"
#include "meta/session/BattlePlayerStatistics.h"

namespace battle {

// How a raid has ended for the player of this client, as its screens show it.
struct BattleResults {
  meta::FinishedBattleResult Result = meta::FinishedBattleResult::Escaped;
  std::optional<meta::BattlePlayerStatistics> Statistics;  // this and the next two are there when the data is
  meta::PlayerExperienceEarned EarnedExperience;
  std::optional<meta::UpdateExperienceResult> UpdateExperienceResult;
  bool ResultDataExists = false;  // it comes a little later than the news that it is over
  std::optional<meta::BattleKillerInfo> KillerInfo;
};

}  // namespace battle
