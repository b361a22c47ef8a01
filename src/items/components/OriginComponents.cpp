/*
 * Stores and restores where an item comes from: a purchase in one component, a spawn point in the
 * other. Both write only values that are set, which keeps entries for ordinary items out of the
 * stored data. Reading assigns every field, whether or not there is an entry, so nothing of the
 * earlier origin remains.
 */
#include "items/components/OriginComponents.h"

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

// Writing and reading share these keys; data stored under an old key isn't found after a change.
static constexpr std::string_view kTracking = "TrackingComponent";
static constexpr std::string_view kTrackingType = "trk_tp";
static constexpr std::string_view kTrackingId = "trk_id";
static constexpr std::string_view kOriginItemTemplateId = "org_tmpl_id";

// Fills an existing component and touches only these three fields, whereas Clone makes a new
// component from the whole object.
void TrackingComponent::InitializeFrom(const TrackingComponent& source) {
  _trackingType = source._trackingType;
  _trackingId = source._trackingId;
  _originItemTemplateId = source._originItemTemplateId;
}

std::unique_ptr<AbstractItemComponent> TrackingComponent::Clone() const {
  return std::make_unique<TrackingComponent>(*this);
}

// Each value is checked by itself, so an origin template can be stored without a tracking id. Ids
// are written as text, the type as its enum value.
void TrackingComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  if (_trackingType != items::TrackingType::None) data.TryAdd(kTracking, kTrackingType, _trackingType);
  if (!_trackingId.IsEmpty()) data.TryAdd(kTracking, kTrackingId, _trackingId.ToString());
  if (!_originItemTemplateId.IsEmpty()) data.TryAdd(kTracking, kOriginItemTemplateId, _originItemTemplateId.ToString());
}

void TrackingComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  _trackingType = static_cast<items::TrackingType>(data.RetrieveInt(kTracking, kTrackingType));
  _trackingId = data.RetrieveId(kTracking, kTrackingId);
  _originItemTemplateId = data.RetrieveId(kTracking, kOriginItemTemplateId);
}

// --- FromSpawnPointComponent

static constexpr std::string_view kFromSpawnPoint = "FromSpawnPointComponent";

void FromSpawnPointComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  if (!_spawnPointId.IsEmpty()) data.TryAdd(kFromSpawnPoint, "Id", _spawnPointId.ToString());
}

// The key "Id" must match the one in CreateDto.
void FromSpawnPointComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  _spawnPointId = data.RetrieveId(kFromSpawnPoint, "Id");
}

void Describe(engine::TypeBuilder<TrackingType>& t) {
  using enum TrackingType;
  t.Value("None", None);
  t.Value("InAppPurchase", InAppPurchase);
}

// No fields are registered here, so a new one has to be added to CreateDto, ApplyDto and
// InitializeFrom to be kept.
void TrackingComponent::Describe(engine::TypeBuilder<TrackingComponent>& t) {
  t.TypeId("TrackingComponent").Base<AbstractItemComponent>();
}

void FromSpawnPointComponent::Describe(engine::TypeBuilder<FromSpawnPointComponent>& t) {
  t.TypeId("FromSpawnPointComponent").Base<AbstractItemComponent>();
}

}  // namespace items
