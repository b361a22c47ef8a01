/*
 * Describes the fields that all kinds of missions share.
 */
#include "meta/state/BaseMissionData.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// The destructor is pure virtual, but derived destructors still call it, so it needs this
// definition to link.
BaseMissionData::~BaseMissionData() = default;

void BaseMissionData::Describe(engine::TypeBuilder<BaseMissionData>& t) {
  t.Field("Id", &BaseMissionData::Id);
  t.Field("TemplateId", &BaseMissionData::TemplateId);
  t.Field("CreatedAtUtc", &BaseMissionData::CreatedAtUtc);
  t.Field("StartedAtUtc", &BaseMissionData::StartedAtUtc);
  t.Field("WillBeDoneAtUtc", &BaseMissionData::WillBeDoneAtUtc);
  t.Field("MapName", &BaseMissionData::MapName);
}

}  // namespace meta
