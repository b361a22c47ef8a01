/*
 * Describes craft benches and their notification, and converts a bench between the form that is
 * worked with and the saved one. CreateFrom and CreateDto are inverses that carry all eight
 * fields; StackableMultiplier is called Multiplier in the saved form.
 */
#include "meta/state/CraftBench.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void Describe(engine::TypeBuilder<CraftBenchStatus>& t) {
  t.Value("ReadyForCraft", CraftBenchStatus::ReadyForCraft);
  t.Value("Crafting", CraftBenchStatus::Crafting);
  t.Value("Done", CraftBenchStatus::Done);
  t.Value("Canceled", CraftBenchStatus::Canceled);
  t.Value("Locked", CraftBenchStatus::Locked);
}

void CraftBenchDto::Describe(engine::TypeBuilder<CraftBenchDto>& t) {
  t.Field("Id", &CraftBenchDto::Id);
  t.Field("CraftRecipeDataId", &CraftBenchDto::CraftRecipeDataId);
  t.Field("TrackingId", &CraftBenchDto::TrackingId);
  t.Field("OriginItemTemplateId", &CraftBenchDto::OriginItemTemplateId);
  t.Field("TrackingType", &CraftBenchDto::TrackingType);
  t.Field("Status", &CraftBenchDto::Status);
  t.Field("DurationLeft", &CraftBenchDto::DurationLeft);
  t.Field("StackableMultiplier", &CraftBenchDto::StackableMultiplier);
}

void CraftBenchDto::UpdateStatusFrom(const CraftBenchDto& other) {
  // Copying everything and then restoring the two ids means that a field added to the struct later
  // is taken over without a change here.
  CraftBenchDto updated = other;
  updated.Id = Id;
  updated.CraftRecipeDataId = CraftRecipeDataId;
  *this = updated;
}

void CraftBenchData::Describe(engine::TypeBuilder<CraftBenchData>& t) {
  t.Field("Id", &CraftBenchData::Id);
  t.Field("CraftRecipeDataId", &CraftBenchData::CraftRecipeDataId);
  t.Field("TrackingId", &CraftBenchData::TrackingId);
  t.Field("OriginItemTemplateId", &CraftBenchData::OriginItemTemplateId);
  t.Field("TrackingType", &CraftBenchData::TrackingType);
  t.Field("Status", &CraftBenchData::Status);
  t.Field("DurationLeft", &CraftBenchData::DurationLeft);
  t.Field("Multiplier", &CraftBenchData::Multiplier);
}

CraftBenchData CraftBenchData::CreateFrom(const CraftBenchDto& bench) {
  // The values go by position, in the order of CraftBenchData's declaration, which differs from
  // that of CraftBenchDto. Swapping TrackingId and OriginItemTemplateId would still compile, as
  // both are UniqueIds.
  return {
      bench.Id,     bench.CraftRecipeDataId, bench.TrackingId,         bench.OriginItemTemplateId, bench.TrackingType,
      bench.Status, bench.DurationLeft,      bench.StackableMultiplier};
}

CraftBenchDto CraftBenchData::CreateDto() const {
  // Here the order is that of CraftBenchDto, with Status and DurationLeft before the tracking
  // fields.
  return {Id, CraftRecipeDataId, Status, DurationLeft, TrackingId, OriginItemTemplateId, TrackingType, Multiplier};
}

void CraftNotification::Describe(engine::TypeBuilder<CraftNotification>& t) {
  t.TypeId("CraftNotification").Implements<core::INotificationData>();
  t.Field("Id", &CraftNotification::Id);
  t.Field("CraftRecipeDataId", &CraftNotification::CraftRecipeDataId);
  t.Field("ModuleFoundationId", &CraftNotification::ModuleFoundationId);
  t.Field("DeliveryTimeUtc", &CraftNotification::DeliveryTimeUtc);
}

bool CraftNotification::Equals(const core::INotificationData& other) const {
  // A notification of another type gives null here and so counts as different. Two unset delivery
  // times are equal, but an unset one differs from UtcTime::Min(), although GetDeliveryTimeUtc
  // returns the same for both.
  const auto* craft = engine::As<CraftNotification>(&other);
  return craft && Id == craft->Id && CraftRecipeDataId == craft->CraftRecipeDataId &&
         ModuleFoundationId == craft->ModuleFoundationId && DeliveryTimeUtc == craft->DeliveryTimeUtc;
}

}  // namespace meta
