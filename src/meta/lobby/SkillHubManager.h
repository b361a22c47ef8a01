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

// The player has skill points to spend. Only made on the client.
class SkillNotification final : public core::INotificationData {
 public:
  ENGINE_TYPE(SkillNotification)
  SkillNotification() = default;
  explicit SkillNotification(int16_t skillPointsCount) : SkillPointsCount(skillPointsCount) {}
  int16_t SkillPointsCount = 0;

  bool Equals(const core::INotificationData& other) const override;
};

// The skills of the client's account, for screens.
class SkillHubManager final : public engine::TaskOwner {
 public:
  // All arguments have to outlive the manager.
  SkillHubManager(IMetaServiceSender& metaServiceSender, IAlertNotificationManager& alertNotificationManager,
                  core::EventManager& eventManager, const ISkillDataRepository& skillDataRepository,
                  const items::IAttributeDataRepository& attributeDataRepository);
  ~SkillHubManager();

  // Call it before all other functions. The account has to outlive the manager, too.
  void InitializeFrom(Account& account);

  Account* GetAccount() const { return _account; }  // null before InitializeFrom
  core::UniqueId GetCharacterVisual() const;        // the character's template; empty without one
  const ISkillDataRepository::Rows& GetSkills() const { return _skillDataRepository.GetAllData(); }
  // Null for an unknown attribute.
  const items::AttributeData* GetAttribute(items::AttributeId attributeId) const;
  // A host for SkillUtils::CalculateAttributesForPerk.
  items::AttributeHost CreateAttributeHost() const { return items::AttributeHost(_attributeDataRepository); }

  // Asks the meta server to raise the skill. The response has no skills when that was refused.
  engine::Task<SkillLevelIncreaseResponse> UpdateSkill(int32_t skillId, int16_t newLevel);

  // Updates the alert for skill points. Called automatically when the account's experience changes.
  void CheckSkillPoints();

 private:
  // Marks the skills while there are points to spend. News are also told to the player.
  void SetAlert(int16_t points, bool isNews);

  IMetaServiceSender& _metaServiceSender;
  IAlertNotificationManager& _alertNotificationManager;
  core::EventManager& _eventManager;
  const ISkillDataRepository& _skillDataRepository;
  const items::IAttributeDataRepository& _attributeDataRepository;
  Account* _account = nullptr;
};

}  // namespace meta
