/*
 * Describes the plain values of a process to the type system; GetResultOperation is left out of
 * that description.
 */
#include "items/model/ProcessData.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void ProcessData::Describe(engine::TypeBuilder<ProcessData>& t) {
  t.TypeId("ProcessData");
  t.Field("ProcessTypeIndex", &ProcessData::ProcessTypeIndex);
  t.Field("Duration", &ProcessData::Duration);
  t.Field("DurationLeft", &ProcessData::DurationLeft);
}

}  // namespace items
