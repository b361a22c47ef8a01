#pragma once

#include <optional>

#include "meta/experience/IExperienceCalculator.h"
#include "ui/controllers/AbstractController.h"
#include "ui/rewards/LevelExperienceView.h"

namespace meta {
class Account;
}

namespace ui {

// Shows how far an account is, and what it has earned just now.
class LevelExperienceController final : public GenericController<LevelExperienceView> {
 public:
  ENGINE_TYPE(LevelExperienceController)
  // Nothing was earned yet. The account has to outlive the screen; null is an error in the log.
  void InitializeFrom(const meta::Account* account);
  // The account has the points already. They count up after so many seconds.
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
