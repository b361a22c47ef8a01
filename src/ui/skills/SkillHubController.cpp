/*
 * Runs a screen that shows the level, experience and skills of an account and spends update points
 * on skills. InitializeFrom loads the account and the skill list and has to come first;
 * OnAfterOpen then redraws from them. Choosing a skill fills the information panel, and an upgrade
 * goes from OnUpdateSkill through a question to UpdateSkill, which waits for the answer, publishes
 * the new skills and redraws. Without an account, the parts that need one are skipped.
 */
#include "ui/skills/SkillHubController.h"

#include <algorithm>

#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/account/Account.h"
#include "meta/account/AccountEvents.h"
#include "meta/lobby/SkillHubManager.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/screens/UiManager.h"
#include "ui/skills/UpdatePointsView.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("SkillHubController");

void SkillHubController::Describe(engine::TypeBuilder<SkillHubController>& t) {
  using C = SkillHubController;
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &C::_view);
  t.Field("_characterVisualController", &C::_characterVisualController);
  t.Field("_updatePointsView", &C::_updatePointsView);
  t.Field("_alertConfigGroup", &C::_alertConfigGroup);
  t.Field("_updatePointsCountStyleGroupConfig", &C::_updatePointsCountStyleGroupConfig);
  t.Field("_skillInformationController", &C::_skillInformationController);
  t.Field("_confirmUpdateSkillMessage", &C::_confirmUpdateSkillMessage);
  t.Field("_failedUpdateSkillMessage", &C::_failedUpdateSkillMessage);
  t.Field("_noUpdatePointsMessage", &C::_noUpdatePointsMessage);
  t.Field("_skillMaxedOutMessage", &C::_skillMaxedOutMessage);
  t.Field("_skillDisabledMessage", &C::_skillDisabledMessage);
}

void SkillHubController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_skillHubManager, _eventManager, _uiManager, _alertNotificationManager);
}

void SkillHubController::InitializeFrom(const ShelterScreenContext& context) {
  // Drops the subscription of an earlier call, so that repeated initialization doesn't make the
  // handler run twice per event.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<meta::AccountExperienceChangedEventArgs>(
      [this](const auto&) { InitializeLevelAndExperiencePoints(); }, this);
  _account = _skillHubManager->GetAccount();
  _skills.clear();
  // Keeps plain pointers to the manager's objects, so these have to stay alive while the screen
  // uses them.
  for (const auto& skill : _skillHubManager->GetSkills()) _skills.push_back(skill.get());
  // Skills with equal Order keep the manager's sequence: 2, 1, 1 becomes 1, 1, 2 with the two
  // equal ones unswapped.
  std::ranges::stable_sort(_skills, {}, &meta::SkillData::Order);
  _setCloseButtonVisible = context.SetTabBarCloseButtonVisible;
  InitializeLevelAndExperiencePoints();
  _characterVisualController->InitializeFrom(_account ? _account->GetEquipment() : nullptr,
                                             _skillHubManager->GetCharacterVisual(), false);
  _skillInformationController->InitializeFrom(*this, [this] { SetSkillInformationVisible(false); });
}

void SkillHubController::Shutdown() {
  // The handler captures this, so it has to be gone before the controller is.
  _eventManager->UnsubscribeByKey(this);
  _characterVisualController->Shutdown();
}

bool SkillHubController::HasNotification() const {
  return (_account && _account->HasUpdatePoint()) || _alertNotificationManager->HasAlert<meta::SkillNotification>();
}

// --- Skills and experience

void SkillHubController::OnAfterOpen() {
  _skillInformationController->UpdateView();
  // Starts each opening with the panel closed, which also brings back the screen's close button.
  SetSkillInformationVisible(false);
  _characterVisualController->Refresh();
  UpdateSkillView();
  InitializeLevelAndExperiencePoints();
}

// Hides the screen's close button while the panel is open: the panel has a button of its own.
void SkillHubController::SetSkillInformationVisible(bool visible) {
  if (_setCloseButtonVisible) _setCloseButtonVisible(!visible);
  _skillInformationController->SetVisible(visible);
}

void SkillHubController::InitializeLevelAndExperiencePoints() const {
  if (!_account) return;
  View().SetCurrentLevel(_account->GetExperience().Level);
  View().SetExperience(_account->GetExperience());
}

// Needs an account; UpdateSkillView checks for it beforehand. A skill missing from the account's
// list yields an entry with just its id set and defaults for the rest, so it can still be drawn.
meta::SkillExperienceDto SkillHubController::GetSkillExperience(int32_t skillId) const {
  const meta::SkillsDto& skills = _account->GetSkills();
  const std::optional<size_t> index = skills.TryGetSkillIndex(skillId);
  return index ? skills.Skills[*index] : meta::SkillExperienceDto{.Id = skillId};
}

void SkillHubController::UpdateSkillView() {
  if (!_account) return;
  const int16_t points = _account->GetSkillPointsCount();
  _updatePointsView->SetUpdatePointsCount(points);
  _alertConfigGroup.SetValue(points != 0);
  _updatePointsCountStyleGroupConfig.SetValue(points != 0);
  for (const meta::SkillData* skill : _skills) {
    if (skill->PerkList.empty()) continue;
    const meta::SkillExperienceDto experience = GetSkillExperience(skill->Id);
    // By default progress counts levels: level 3 with MaxVersion 5 gives 3 of 5. Combat skills
    // count experience towards the next level instead. Unless IgnoreFakeData is set, their level
    // and both progress values come from the skill data and not from the account.
    int16_t level = experience.Level;
    int32_t progress = level, maxProgress = skill->MaxVersion;
    if (skill->IsCombat() && skill->IgnoreFakeData) {
      progress = experience.Experience;
      maxProgress = experience.NextLevelExperienceGoal;
    } else if (skill->IsCombat()) {
      level = skill->FakeSkillLevel;
      progress = skill->FakeExperience;
      maxProgress = skill->FakeTargetExperience;
    }
    SkillView& view = View().AddOrGetSkillView(skill->Id, skill->Category);
    view.InitializeFrom(*skill, level, progress, maxProgress, this);
    view.SetIcon(skill->IconName, skill->IconAtlasName);
  }
}

void SkillHubController::OnSkillSelect(const meta::SkillData& skillData, int16_t level, int32_t progress,
                                       int32_t maxProgress) {
  SkillInformationController& panel = *_skillInformationController;
  // Has to come before the message box, which takes its text from the panel's current perk.
  panel.SetSkillData(skillData, level, progress, maxProgress);
  if (skillData.IsCombat())
    _uiManager->ShowMessageBox(panel.GetCurrentPerkDescription());
  else
    SetSkillInformationVisible(true);
}

// --- Spending points

void SkillHubController::OnUpdateSkill(const meta::SkillData& skillData, int16_t newLevel) {
  // The first matching reason wins: at MaxVersion 5, a request for level 6 reports a maxed out
  // skill even if the player has no points either.
  if (!_account)
    SetSkillInformationVisible(false);
  else if (skillData.IsDisabled)
    _uiManager->ShowMessageBox(_skillDisabledMessage, {});
  else if (newLevel > skillData.MaxVersion)
    _uiManager->ShowMessageBox(_skillMaxedOutMessage, {});
  else if (!_account->HasUpdatePoint())
    _uiManager->ShowMessageBox(_noUpdatePointsMessage, {});
  else
    AskToUpdateSkill(skillData, newLevel);
}

void SkillHubController::AskToUpdateSkill(const meta::SkillData& skillData, int16_t newLevel) {
  battle::MessageBoxConfiguration message = _confirmUpdateSkillMessage;
  engine::VariableList& variables = message.Message.Variables();
  variables.Set("skill-name", std::make_shared<engine::LocalizedString>(
                                  core::LocalizationUtils::CreateLocalizedString(skillData.LocalizedName)));
  variables.Set("new-level", std::make_shared<engine::IntVariable>(newLevel));
  // The lambda keeps a pointer to the skill until the player answers, so skillData has to outlive
  // the message box.
  _uiManager->ShowMessageBox(
      message, [this, skill = &skillData, newLevel] { UpdateSkill(skill, newLevel); }, true);
}

engine::Task<> SkillHubController::UpdateSkill(const meta::SkillData* skillData, int16_t newLevel) {
  SetBusy(true);
  // Stays empty if the request throws, which leads to the failure message below, as does an answer
  // that lacks this skill.
  std::optional<meta::SkillsDto> skills;
  try {
    meta::SkillLevelIncreaseResponse response = co_await _skillHubManager->UpdateSkill(skillData->Id, newLevel);
    skills = std::move(response.Skills);
  } catch (const std::exception& e) {
    kLog.Error("Can't update skill: {Reason}", e.what());
  } catch (const engine::TaskCancelled&) {
    // The request was dropped: no answer will come.
  }
  // Reached after either catch as well, so a failure doesn't leave the screen busy.
  SetBusy(false);
  const std::optional<size_t> index = skills ? skills->TryGetSkillIndex(skillData->Id) : std::nullopt;
  if (!index) {
    _uiManager->ShowMessageBox(_failedUpdateSkillMessage, {});
    co_return;
  }
  // Read before the next line moves the skills away.
  const int16_t level = skills->Skills[*index].Level;
  _eventManager->Publish(meta::SkillLevelChangedEventArgs(*std::move(skills)));
  // Follows the event, since the view is drawn from the account and not from the response.
  UpdateSkillView();
  SkillInformationController& panel = *_skillInformationController;
  // The panel may show another skill by now and is then left alone. Otherwise the level doubles as
  // progress: a rise to 4 with MaxVersion 5 shows 4 of 5.
  if (panel.IsCurrentData(*skillData)) panel.SetSkillData(*skillData, level, level, skillData->MaxVersion);
}

// Marks both the panel and the screen as busy, as the player can close the panel meanwhile.
void SkillHubController::SetBusy(bool value) const {
  _skillInformationController->SetBusyIndicatorVisible(value);
  View().SetBusyIndicatorVisible(value);
}

}  // namespace ui
