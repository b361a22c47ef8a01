/*
 * Registers the quest conditions with the engine's type system: each condition gets a type id, is
 * declared as an implementation of the common interface, and has its data members listed by name.
 * Nothing here evaluates a condition. A combination holds its parts through that same interface,
 * so combinations can be nested inside one another.
 */
#include "meta/quests/availability/QuestAvailabilityConditions.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// The enum is described by names paired with its enumerators, so a new policy has to be added here
// as well as in the enum.
void Describe(engine::TypeBuilder<CombinationPolicy>& t) {
  t.Value("And", CombinationPolicy::And).Value("Or", CombinationPolicy::Or);
}

void AccountLevelCondition::Describe(engine::TypeBuilder<AccountLevelCondition>& t) {
  t.TypeId("AccountLevelCondition").Implements<IQuestAvailabilityCondition>();
  t.Field("RequiredLevel", &AccountLevelCondition::RequiredLevel);
}

void ConditionsCombination::Describe(engine::TypeBuilder<ConditionsCombination>& t) {
  t.TypeId("ConditionsCombination").Implements<IQuestAvailabilityCondition>();
  // Qualified by the class, the name means the member, not the enum type of the same name.
  t.Field("CombinationPolicy", &ConditionsCombination::CombinationPolicy);
  t.Field("Conditions", &ConditionsCombination::Conditions);
}

void QuestCompletedCondition::Describe(engine::TypeBuilder<QuestCompletedCondition>& t) {
  t.TypeId("QuestCompletedCondition").Implements<IQuestAvailabilityCondition>();
  t.Field("QuestToComplete", &QuestCompletedCondition::QuestToComplete);
}

void QuestProgressCondition::Describe(engine::TypeBuilder<QuestProgressCondition>& t) {
  t.TypeId("QuestProgressCondition").Implements<IQuestAvailabilityCondition>();
  t.Field("QuestId", &QuestProgressCondition::QuestId);
  t.Field("StageToComplete", &QuestProgressCondition::StageToComplete);
}

void SessionsFinishedCountCondition::Describe(engine::TypeBuilder<SessionsFinishedCountCondition>& t) {
  t.TypeId("SessionsFinishedCountCondition").Implements<IQuestAvailabilityCondition>();
  t.Field("Count", &SessionsFinishedCountCondition::Count);
  t.Field("Survived", &SessionsFinishedCountCondition::Survived);
}

void ShelterModuleLevelCondition::Describe(engine::TypeBuilder<ShelterModuleLevelCondition>& t) {
  t.TypeId("ShelterModuleLevelCondition").Implements<IQuestAvailabilityCondition>();
  t.Field("ShelterModuleFoundationId", &ShelterModuleLevelCondition::ShelterModuleFoundationId);
  t.Field("RequiredLevel", &ShelterModuleLevelCondition::RequiredLevel);
}

}  // namespace meta
