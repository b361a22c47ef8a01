/*
 * Translates an account's experience into the numbers that the view shows: two neighbouring
 * levels, the points, the goal and the filled part of the bar. InitializeFrom shows a resting
 * state, while AddNewExperiencePoints also works out which part of the bar is new and animates it.
 * Both remember the account, and the second remembers its result as well, so that RestartAnimation
 * can repeat the same call with another delay.
 */
#include "ui/rewards/LevelExperienceController.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "meta/account/Account.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("LevelExperienceController");

void LevelExperienceController::Describe(engine::TypeBuilder<LevelExperienceController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &LevelExperienceController::_view);
}

// Returns the progress towards the next level in percent.
static float GetLevelProgress(const meta::ExperienceDto& experience) {
  // Without a goal there is nothing to measure the progress against, so the bar is empty.
  return experience.NextLevelExperienceGoal > 0 ? experience.CalculateLevelProgress() : 0;
}

void LevelExperienceController::ShowLevels() const {
  const meta::ExperienceDto& experience = _account->GetExperience();
  // At the highest level there is no next one: the bar shows the way from the level before.
  const int32_t currentLevel = experience.IsMaxLevelReached() ? experience.Level - 1 : experience.Level;
  View().SetCurrentLevel(currentLevel);
  // Below the highest level, level 12 is shown as 12 and 13. If 50 is the highest, an account at
  // 50 is shown as 49 and 50.
  View().SetNextLevel(currentLevel + 1);
  View().SetNextLevelExperiencePoints(experience.NextLevelExperienceGoal);
  View().SetLevelProgress(GetLevelProgress(experience));
}

void LevelExperienceController::InitializeFrom(const meta::Account* account) {
  // Stored before the check, so a null account also makes a later RestartAnimation do nothing.
  _account = account;
  if (!account) return kLog.Error("Can't initialize experience points without account");
  ShowLevels();
  View().SetNewLevelReached(false);
  View().SetCurrentExperiencePoints(account->GetExperience().ExperiencePoints, false);
  View().SetEarnedExperienceProgress(0, false);
}

void LevelExperienceController::AddNewExperiencePoints(
    const meta::Account* account, const std::optional<meta::UpdateExperienceResult>& updateExperienceResult,
    float animationDelay) {
  _account = account;
  _lastUpdateExperienceResult = updateExperienceResult;
  if (!account) return kLog.Error("Can't add experience points without account");
  ShowLevels();
  const meta::ExperienceDto& experience = account->GetExperience();
  int32_t earned = 0;
  float earnedProgress = 0;  // as a share of the shown progress
  // Without a result, or at the highest level, both values stay 0 and the view hides the label for
  // earned points.
  if (updateExperienceResult && !experience.IsMaxLevelReached()) {
    earned = updateExperienceResult->ExperiencePointsActualIncreased;
    const float progress = GetLevelProgress(experience);
    if (updateExperienceResult->IsLevelIncreased) {
      View().SetNewLevelReached();
      // After a new level, the whole filled part of the bar counts as new.
      earnedProgress = 1;
    } else if (progress > 0) {
      const auto goal = static_cast<float>(experience.NextLevelExperienceGoal);
      // With a goal of 1000, a progress of 40 percent and 100 earned points, the new points are 10
      // percent of the goal, and 1 / 40 * 10 = 0.25: a quarter of the filled part. The check for a
      // positive progress also rules out a goal of 0.
      earnedProgress = 1 / progress * (static_cast<float>(earned) / goal * 100);
    }
  }
  View().SetCurrentExperiencePoints(experience.ExperiencePoints, true, animationDelay);
  View().SetEarnedExperience(earned);
  View().SetEarnedExperienceProgress(earnedProgress, true, animationDelay);
}

void LevelExperienceController::RestartAnimation(float animationDelay) {
  if (!_account) return;
  // A copy, because AddNewExperiencePoints assigns its argument to this very member.
  const std::optional<meta::UpdateExperienceResult> result = _lastUpdateExperienceResult;
  AddNewExperiencePoints(_account, result, animationDelay);
}

}  // namespace ui
