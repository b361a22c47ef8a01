/*
 * Raises skills through the meta server and keeps one alert in line with the account's unspent
 * skill points. InitializeFrom, each change of experience and each successful UpdateSkill lead to
 * SetAlert, which replaces the alert only when the number of points differs.
 */
#include "meta/lobby/SkillHubManager.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "meta/account/Account.h"
#include "meta/account/AccountEvents.h"

namespace meta {

static const engine::Logger kLog = engine::Logger::Get("SkillHubManager");

void SkillNotification::Describe(engine::TypeBuilder<SkillNotification>& t) {
  t.TypeId("SkillNotification").Implements<core::INotificationData>();
  t.Field("SkillPointsCount", &SkillNotification::SkillPointsCount);
}

// Two notifications are equal if they show the same number of points. Another type of notification
// is never equal.
bool SkillNotification::Equals(const core::INotificationData& other) const {
  const auto* skills = engine::As<SkillNotification>(&other);
  return skills && skills->SkillPointsCount == SkillPointsCount;
}

SkillHubManager::SkillHubManager(IMetaServiceSender& metaServiceSender,
                                 IAlertNotificationManager& alertNotificationManager, core::EventManager& eventManager,
                                 const ISkillDataRepository& skillDataRepository,
                                 const items::IAttributeDataRepository& attributeDataRepository)
    : _metaServiceSender(metaServiceSender),
      _alertNotificationManager(alertNotificationManager),
      _eventManager(eventManager),
      _skillDataRepository(skillDataRepository),
      _attributeDataRepository(attributeDataRepository) {
  _eventManager.Subscribe<AccountExperienceChangedEventArgs>([this](const auto&) { CheckSkillPoints(); }, this);
}

SkillHubManager::~SkillHubManager() {
  // The tasks and the handler use this object, so both have to end before it is gone.
  EndTasks();
  _eventManager.UnsubscribeByKey(this);
}

void SkillHubManager::InitializeFrom(Account& account) {
  _account = &account;
  // Points that were left from before are announced at once, without waiting for a change of
  // experience.
  CheckSkillPoints();
}

core::UniqueId SkillHubManager::GetCharacterVisual() const {
  return _account ? _account->GetCharacterTemplateId() : core::UniqueId::Empty;
}

const items::AttributeData* SkillHubManager::GetAttribute(items::AttributeId attributeId) const {
  return _attributeDataRepository.TryGetData(static_cast<int32_t>(attributeId));
}

engine::Task<SkillLevelIncreaseResponse> SkillHubManager::UpdateSkill(int32_t skillId, int16_t newLevel) {
  SkillLevelIncreaseRequest request;
  request.SkillLevelIncreaseList.push_back({skillId, newLevel});
  SkillLevelIncreaseResponse response = co_await _metaServiceSender.Send(std::move(request));
  if (!response.ErrorInfo && response.Skills) {
    if (_account) _account->UpgradeSkill(*response.Skills);
    // Comes after the account has its new skills and before the event, so that listeners find both
    // up to date.
    SetAlert(response.Skills->SkillPointsCount, false);  // what is left is no news
    _eventManager.Publish(AccountSkillUpdatedEventArgs());
  } else {
    kLog.Error("Can't update skill (ErrorInfo={ErrorInfo})",
               response.ErrorInfo ? response.ErrorInfo->ToString() : std::string());
    // Also clears skills that came along with an error, so that callers only have to check this
    // one field.
    response.Skills.reset();
  }
  co_return response;
}

void SkillHubManager::CheckSkillPoints() {
  if (!_account) return;
  const SkillsDto& skills = _account->GetSkills();
  if (skills.Skills.empty()) kLog.Error("Account without skills");
  // An account without skills counts as having 0 points, which takes down an alert that is still
  // active.
  SetAlert(skills.Skills.empty() ? int16_t{0} : skills.SkillPointsCount, true);
}

void SkillHubManager::SetAlert(int16_t points, bool isNews) {
  const auto isSame = [points](const SkillNotification& alert) { return alert.SkillPointsCount == points; };
  // The same number again changes nothing, so repeated checks don't tell the player twice. From 2
  // points to 3, the old alert goes and a new one comes; from 1 to 0, the old one goes and none
  // follows.
  if (_alertNotificationManager.HasAlert<SkillNotification>(isSame)) return;
  _alertNotificationManager.DeactivateAlert<SkillNotification>();
  if (points <= 0) return;
  auto alert = std::make_shared<SkillNotification>(points);
  isNews ? _alertNotificationManager.PublishNotification(std::move(alert))
         : _alertNotificationManager.ActivateAlert(std::move(alert));
}

}  // namespace meta
