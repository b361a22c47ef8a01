#pragma once

#include <cstdint>

#include "core/events/EventManager.h"
#include "engine/tasks/TaskOwner.h"
#include "items/attributes/AttributeHost.h"
#include "meta/api/AccountApi.h"
#include "meta/api/ServiceSenders.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/skills/SkillData.h"

namespace meta {

class Account;

// Tells the player, on this client alone, that there are points to spend.
class SkillNotification final : public core::INotificationData {
 public:
  ENGINE_TYPE(SkillNotification)
  SkillNotification() = default;
  explicit SkillNotification(int16_t skillPointsCount) : SkillPointsCount(skillPointsCount) {}
  int16_t SkillPointsCount = 0;

  bool Equals(const core::INotificationData& other) const override;
};

// What the client's screens know and do about skills.
class SkillHubManager final : public engine::TaskOwner {
 public:
  // All of these have to outlive it.
  SkillHubManager(IMetaServiceSender& metaServiceSender, IAlertNotificationManager& alertNotificationManager,
                  core::EventManager& eventManager, const ISkillDataRepository& skillDataRepository,
                  const items::IAttributeDataRepository& attributeDataRepository);
  ~SkillHubManager();

  // Has to be called before there is anything to tell; the account has to outlive it, too.
  void InitializeFrom(Account& account);

  Account* GetAccount() const { return _account; }  // null before it is set
  core::UniqueId GetCharacterVisual() const;        // the account's template; empty without one
  const ISkillDataRepository::Rows& GetSkills() const { return _skillDataRepository.GetAllData(); }
  // Null for an unknown one.
  const items::AttributeData* GetAttribute(items::AttributeId attributeId) const;
  // For SkillUtils::CalculateAttributesForPerk.
  items::AttributeHost CreateAttributeHost() const { return items::AttributeHost(_attributeDataRepository); }

  // Has the meta side raise the skill. The answer has no skills when that was refused.
  engine::Task<SkillLevelIncreaseResponse> UpdateSkill(int32_t skillId, int16_t newLevel);

  // Brings the alert up to date. That happens by itself when the account's experience changes.
  void CheckSkillPoints();

 private:
  void SendSkillPointNotification(int16_t points);

  IMetaServiceSender& _metaServiceSender;
  IAlertNotificationManager& _alertNotificationManager;
  core::EventManager& _eventManager;
  const ISkillDataRepository& _skillDataRepository;
  const items::IAttributeDataRepository& _attributeDataRepository;
  Account* _account = nullptr;
};

}  // namespace meta
