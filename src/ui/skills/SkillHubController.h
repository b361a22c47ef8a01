/*
 * Declares the screen that joins the list of skills, the panel about one skill and the skill
 * manager. An entry of the list reports a click through OnSkillSelect, with the level and progress
 * it shows; the panel reports its button through OnUpdateSkill, with the level to reach. The panel
 * and the entries keep plain pointers to their handler, so this object must outlive any click they
 * can still report.
 */
#pragma once

#include <functional>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/tasks/Task.h"
#include "meta/skills/SkillsDto.h"
#include "ui/controllers/AbstractController.h"
#include "ui/controllers/tabs/TabBarChecker.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/screens/ShelterScreen.h"
#include "ui/skills/SkillHubView.h"
#include "ui/skills/SkillInformationController.h"

namespace core {
class EventManager;
}
namespace meta {
class Account;
class IAlertNotificationManager;
}  // namespace meta

namespace ui {

class CharacterVisualController;
class UiManager;

// The skills of the player's character. The player spends points from new levels on skills for daily life; skills for
// combat grow in raids, and only show their effects.
class SkillHubController final : public GenericController<SkillHubView>,
                                 public IShelterScreen,
                                 public INotificationChecker,
                                 public SkillView::IEventsHandler,
                                 public SkillInformationController::IEventsHandler {
 public:
  ENGINE_TYPE(SkillHubController)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

  bool HasNotification() const override;  // while there are points to spend
  // For a skill at its maximum level the entry passes equal values for progress and maxProgress,
  // even if it was filled with others.
  void OnSkillSelect(const meta::SkillData& skillData, int16_t level, int32_t progress, int32_t maxProgress) override;
  // The panel passes the level it shows plus one, so a skill at level 3 arrives here with newLevel
  // 4.
  void OnUpdateSkill(const meta::SkillData& skillData, int16_t newLevel) override;

 private:
  void OnAfterOpen() override;

  void InitializeLevelAndExperiencePoints() const;
  void UpdateSkillView();
  void SetSkillInformationVisible(bool visible);
  meta::SkillExperienceDto GetSkillExperience(int32_t skillId) const;
  void AskToUpdateSkill(const meta::SkillData& skillData, int16_t newLevel);
  // Takes a pointer, so the skill data isn't copied and must stay alive until the task has ended.
  engine::Task<> UpdateSkill(const meta::SkillData* skillData, int16_t newLevel);
  void SetBusy(bool value) const;

  engine::Ref<CharacterVisualController> _characterVisualController;
  engine::Ref<UpdatePointsView> _updatePointsView;
  UiStyleGroupConfig<bool> _alertConfigGroup;  // whether there are points to spend
  UiStyleGroupConfig<bool> _updatePointsCountStyleGroupConfig;
  engine::Ref<SkillInformationController> _skillInformationController;
  battle::MessageBoxConfiguration _confirmUpdateSkillMessage;  // contains {skill-name} and {new-level}
  battle::MessageBoxConfiguration _failedUpdateSkillMessage;
  battle::MessageBoxConfiguration _noUpdatePointsMessage;
  battle::MessageBoxConfiguration _skillMaxedOutMessage;
  battle::MessageBoxConfiguration _skillDisabledMessage;

  meta::SkillHubManager* _skillHubManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  UiManager* _uiManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  const meta::Account* _account = nullptr;
  // Not owned. The panel recognises its skill by address, so a copy of the same data would count
  // as another skill.
  std::vector<const meta::SkillData*> _skills;  // in their order on the screen
  // Empty until assigned, and calling an empty std::function throws std::bad_function_call.
  std::function<void(bool)> _setCloseButtonVisible;
};

}  // namespace ui
