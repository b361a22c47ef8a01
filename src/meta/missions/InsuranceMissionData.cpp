/*
 * Tells the type system about the stored state of an insurance mission by giving its type id, its
 * base class and a name with a member pointer for each field.
 */
#include "meta/missions/InsuranceMissionData.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void InsuranceMissionData::Describe(engine::TypeBuilder<InsuranceMissionData>& t) {
  t.TypeId("InsuranceMissionData").Base<BaseMissionData>();
  t.Field("Reward", &InsuranceMissionData::Reward);
  t.Field("InsuredItemsPrice", &InsuranceMissionData::InsuredItemsPrice);
  t.Field("SessionId", &InsuranceMissionData::SessionId);
  t.Field("InsuredItems", &InsuranceMissionData::InsuredItems);
  t.Field("SessionDuration", &InsuranceMissionData::SessionDuration);
  // The name strings stand apart from the members, so renaming a member in C++ leaves the
  // described name unchanged.
  t.Field("SessionFinished", &InsuranceMissionData::SessionFinished);
}

}  // namespace meta
