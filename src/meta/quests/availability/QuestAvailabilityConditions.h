#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"

// Conditions that an account has to meet before a quest is offered.
namespace meta {

class IQuestAvailabilityCondition {
 public:
  ENGINE_INTERFACE(IQuestAvailabilityCondition)
};

using QuestAvailabilityConditionPtr = std::shared_ptr<const IQuestAvailabilityCondition>;

class AccountLevelCondition final : public IQuestAvailabilityCondition {
 public:
  ENGINE_TYPE(AccountLevelCondition)
  int32_t RequiredLevel = 0;
};

enum class CombinationPolicy : int32_t { And = 0, Or = 1 };
void Describe(engine::TypeBuilder<CombinationPolicy>& t);

class ConditionsCombination final : public IQuestAvailabilityCondition {
 public:
  ENGINE_TYPE(ConditionsCombination)
  meta::CombinationPolicy CombinationPolicy = meta::CombinationPolicy::And;
  std::vector<QuestAvailabilityConditionPtr> Conditions;
};

class QuestCompletedCondition final : public IQuestAvailabilityCondition {
 public:
  ENGINE_TYPE(QuestCompletedCondition)
  core::UniqueId QuestToComplete;  // the id of its data, like all ids here
};

class QuestProgressCondition final : public IQuestAvailabilityCondition {
 public:
  ENGINE_TYPE(QuestProgressCondition)
  core::UniqueId QuestId;
  int32_t StageToComplete = 0;
};

class SessionsFinishedCountCondition final : public IQuestAvailabilityCondition {
 public:
  ENGINE_TYPE(SessionsFinishedCountCondition)
  int32_t Count = 0;
  bool Survived = false;  // true: only raids that the player has survived count
};

class ShelterModuleLevelCondition final : public IQuestAvailabilityCondition {
 public:
  ENGINE_TYPE(ShelterModuleLevelCondition)
  core::UniqueId ShelterModuleFoundationId;
  int32_t RequiredLevel = 0;
};

}  // namespace meta
