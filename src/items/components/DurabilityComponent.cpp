/*
 * Tracks two values that fall separately: the durability, lowered by use, and its maximum, lowered
 * by repairs. The configured maximum stays as the reference for condition and saving. The setters
 * limit new values by the current maximum, so the order in which the two are written matters in
 * Repair and ApplyDto. With infinite durability the getters return a constant instead of the
 * stored values.
 */
#include "items/components/DurabilityComponent.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

static constexpr std::string_view kOwnerId = "DurabilityComponent";
static constexpr std::string_view kDurability = "durability";
static constexpr std::string_view kMaxDurability = "md";
static constexpr float kTolerance = 0.0001f;
// Serves both as a share just below 1 and as a difference of about one durability point.
static constexpr float kAlmostOne = 0.9999f;

void DurabilityComponent::OnInitialize() {
  _maxDurability = InitialMaxDurability();
  _durability = _data->ZeroDurabilityOnInitialize ? 0 : _maxDurability;
}

void DurabilityComponent::SetDurability(float durability) {
  _durability = std::max(std::min(durability, MaxDurability()), 0.0f);
}

void DurabilityComponent::SetMaxDurability(float maxDurability) {
  _maxDurability = std::max(std::min(maxDurability, MaxDurability()), 0.0f);
}

bool DurabilityComponent::IsWornOut() const {
  return Repairable() && Durability() < kTolerance;
}

bool DurabilityComponent::IsIrreparable() const {
  // Already true when the maximum equals the limit, not just below it.
  return Repairable() && MaxDurability() - MinimalRepairableDurability() < kTolerance;
}

bool DurabilityComponent::IsBroken() const {
  return IsIrreparable() && IsWornOut();
}

void DurabilityComponent::Repair(float value) {
  // Taken before the maximum drops, then limited by the new one: 40 of 100 plus 80 with a
  // degradation of 5 gives 120, stored as 95 of 95.
  const float repaired = Durability() + value;
  _maxDurability -= DegradationAfterRepair();
  SetDurability(repaired);
}

bool DurabilityComponent::CanBeRepaired(float restoreAmount) const {
  if (!Repairable()) return false;
  // The repair itself lowers the maximum: what is above it afterwards wouldn't gain anything.
  return restoreAmount < 0 ? Durability() > 0 : MaxDurability() - DegradationAfterRepair() - Durability() > kAlmostOne;
}

float DurabilityComponent::CalculateConditionPercent() const {
  const float repairableRange = InitialMaxDurability() - MinimalRepairableDurability();
  // Without a repairable range the division below would be by about zero, so the durability itself
  // is the measure.
  if (repairableRange < kTolerance) return Durability() / InitialMaxDurability();
  // With an initial maximum of 100, a limit of 20 and a current maximum of 60, this is 40 / 80 =
  // 0.5, which GetConditionStateId maps to state 3.
  return (MaxDurability() - MinimalRepairableDurability()) / repairableRange;
}

std::optional<int32_t> DurabilityComponent::GetConditionStateId() const {
  if (!Repairable()) return {};
  const float percent = CalculateConditionPercent();
  // The maximum is still whole, so the current durability decides: about one point lost gives
  // state 1.
  if (percent > kAlmostOne) return MaxDurability() - Durability() > kAlmostOne ? 1 : 0;
  if (percent > 0.75f) return 1;
  if (percent > 0.5f) return 2;
  if (percent > 0.25f) return 3;
  return IsBroken() ? 5 : 4;
}

void DurabilityComponent::CopyContentFrom(const AbstractItemComponent& source) {
  // The source must be a DurabilityComponent, as the cast isn't checked. Its maximum isn't copied,
  // and this item's maximum limits the value.
  SetDurability(static_cast<const DurabilityComponent&>(source).Durability());
}

void DurabilityComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  // Compared with the initial maximum, not the current one, because ApplyDto falls back to the
  // initial one.
  if (InitialMaxDurability() - Durability() > kTolerance) data.TryAdd(kOwnerId, kDurability, Durability());
  if (InitialMaxDurability() - MaxDurability() > kTolerance) data.TryAdd(kOwnerId, kMaxDurability, MaxDurability());
}

void DurabilityComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  _maxDurability = InitialMaxDurability();  // a repair that is taken back may have lowered it
  SetDurability(data.RetrieveFloat(kOwnerId, kDurability, InitialMaxDurability()));
  // Comes last, since a lowered maximum would limit the durability set above.
  SetMaxDurability(data.RetrieveFloat(kOwnerId, kMaxDurability, InitialMaxDurability()));
}

bool IsUsedUp(const Item& item) {
  const auto* durability = item.GetComponent<DurabilityComponent>();
  // An item without the component doesn't count as used up. Repairable plays no part here, unlike
  // in IsWornOut.
  return durability && durability->Durability() <= 0;
}

void DurabilityComponentData::Describe(engine::TypeBuilder<DurabilityComponentData>& t) {
  t.Field("MaxDurability", &DurabilityComponentData::MaxDurability);
  t.Field("MinimalRepairableDurability", &DurabilityComponentData::MinimalRepairableDurability);
  t.Field("DegradationAfterRepair", &DurabilityComponentData::DegradationAfterRepair);
  t.Field("Repairable", &DurabilityComponentData::Repairable);
  t.Field("InfiniteDurability", &DurabilityComponentData::InfiniteDurability);
  t.Field("ZeroDurabilityOnInitialize", &DurabilityComponentData::ZeroDurabilityOnInitialize);
}

void DurabilityComponent::Describe(engine::TypeBuilder<DurabilityComponent>& t) {
  t.TypeId("DurabilityComponent").Base<AbstractItemComponent>().Implements<IRepairableComponent>();
  t.Field("_data", &DurabilityComponent::_data);
}

}  // namespace items
