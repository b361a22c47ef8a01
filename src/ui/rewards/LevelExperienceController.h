#pragma once

#include <optional>

#include "meta/experience/IExperienceCalculator.h"
#include "ui/controllers/AbstractController.h"
#include "ui/rewards/LevelExperienceView.h"

namespace meta {
class Account;
}

namespace ui {

// Shows the level and experience of an account, and the experience that it has just earned.
class LevelExperienceController final : public GenericController<LevelExperienceView> {
 public:
  ENGINE_TYPE(LevelExperienceController)
  // Shows the account without new experience. The account has to outlive the screen; logs an error for null.
  void InitializeFrom(const meta::Account* account);
  // Shows new points, which the account already contains. They are counted up after the delay, which is in seconds.
  void AddNewExperiencePoints(const meta::Account* account,
                              const std::optional<meta::UpdateExperienceResult>& updateExperienceResult,
                              float animationDelay);
  void StopAnimation() const { View().StopAnimation(); }
  void RestartAnimation(float animationDelay);

 private:
  void ShowLevels() const;

  const meta::Account* _account = nullptr;
  std::optional<meta::UpdateExperienceResult> _lastUpdateExperienceResult;
};

}  // namespace ui
