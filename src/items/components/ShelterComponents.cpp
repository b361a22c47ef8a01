/*
 * Keeps the changing state of shelter modules and power generators, moves it to and from the
 * item's additional data, and registers the shelter components with the type builder. A module can
 * take its first values from its template in OnInitialize; afterwards resources are added with
 * StoreResource and compared with a requirement by HasEnoughStored. CreateDto leaves out values
 * equal to the field defaults, and ApplyDto assigns every saved field again, so the two must agree
 * on keys and defaults. Template values sit in _data and are not part of that exchange.
 */
#include "items/components/ShelterComponents.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

// Returns a pointer into the vector, or null when the template has no entry. Adding to the vector
// can move its elements, so use the result before any change.
static const core::CountedUniqueId* FindStored(const std::vector<core::CountedUniqueId>& resources,
                                               const core::UniqueId& itemTemplateId) {
  const auto found = std::ranges::find(resources, itemTemplateId, &core::CountedUniqueId::Value);
  return found == resources.end() ? nullptr : &*found;
}

// Without InitializeOnStart the module keeps the field defaults: no foundation, Ready and level 0.
// The generator connection, the ready time and the stored resources are not set from the template
// in either case.
void ShelterModuleComponent::OnInitialize() {
  if (!_data->InitializeOnStart) return;
  ShelterModuleFoundationId = _data->ShelterFoundationId;
  Status = _data->Status;
  CurrentLevel = _data->CurrentLevel;
}

int32_t ShelterModuleComponent::GetSentResourceCount(const core::UniqueId& itemTemplateId) const {
  const core::CountedUniqueId* stored = FindStored(StoredResources, itemTemplateId);
  return stored ? stored->Count : 0;
}

// Keeps one entry per template by adding to an existing one: storing 3 and then 4 of the same
// template leaves a single entry of 7. The count is not compared with a requirement here.
void ShelterModuleComponent::StoreResource(const core::UniqueId& itemTemplateId, int32_t count) {
  // Searches directly because FindStored returns a pointer to const, and the entry's count is
  // changed below.
  const auto stored = std::ranges::find(StoredResources, itemTemplateId, &core::CountedUniqueId::Value);
  if (stored == StoredResources.end()) {
    StoredResources.push_back({itemTemplateId, count});
  } else {
    stored->Count += count;
  }
}

// An entry must exist and its count must be equal: for a requirement of 10, a stored 9 fails and
// so does 11.
bool ShelterModuleComponent::HasEnoughStored(const ItemAsResource& resource) const {
  const core::CountedUniqueId* stored = FindStored(StoredResources, resource.ItemTemplateId);
  return stored && stored->Count == resource.Count;
}

// True for an empty list, since all_of finds nothing that fails.
bool ShelterModuleComponent::HasEnoughStored(std::span<const ItemAsResource> resources) const {
  return std::ranges::all_of(resources, [this](const ItemAsResource& resource) { return HasEnoughStored(resource); });
}

// Each condition skips a value equal to the field's initial value, which keeps the data of an
// untouched module empty. Changing a default in the header also changes what an absent key means.
void ShelterModuleComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  if (IsPowerGeneratorConnected) data.TryAdd(kOwnerId, kIsPowerGeneratorConnected, true);
  if (!ShelterModuleFoundationId.IsEmpty())
    data.TryAdd(kOwnerId, kShelterModuleFoundationId, ShelterModuleFoundationId.ToString());
  if (Status != ShelterModuleStatus::Ready) data.TryAdd(kOwnerId, kStatus, Status);
  if (WillBeReadyAtUtc) data.TryAdd(kOwnerId, kWillBeReadyAtUtc, *WillBeReadyAtUtc);
  if (CurrentLevel != 0) data.TryAdd(kOwnerId, kCurrentLevel, CurrentLevel);
  if (!StoredResources.empty())
    data.TryAddRecord(kOwnerId, kStoredResources, StoredResourceCompressedDataDto{StoredResources});
}

// Assigns all six fields without first checking that a key is present, so values left by
// OnInitialize or an earlier ApplyDto do not survive. This relies on an absent key yielding the
// default that CreateDto left out.
void ShelterModuleComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  IsPowerGeneratorConnected = data.RetrieveBool(kOwnerId, kIsPowerGeneratorConnected);
  ShelterModuleFoundationId = data.RetrieveId(kOwnerId, kShelterModuleFoundationId);
  Status = static_cast<ShelterModuleStatus>(data.RetrieveInt(kOwnerId, kStatus));
  WillBeReadyAtUtc = data.RetrieveTime(kOwnerId, kWillBeReadyAtUtc);
  CurrentLevel = data.RetrieveInt(kOwnerId, kCurrentLevel);
  const auto* stored = data.TryGetRecord<StoredResourceCompressedDataDto>(kOwnerId, kStoredResources);
  // Both a missing record and a record without a list become an empty vector.
  StoredResources = stored && stored->Resources ? *stored->Resources : std::vector<core::CountedUniqueId>();
}

// --- PowerGeneratorComponent

static constexpr std::string_view kGenerator = "PowerGeneratorComponent";

// Returns whether the count changed. With a limit of 2, two calls succeed and the third returns
// false and leaves the count at 2.
bool PowerGeneratorComponent::TryIncrease() {
  const bool canIncrease = CanIncrease();
  if (canIncrease) ++_modulesCount;
  return canIncrease;
}

// Refuses at 0, so the count never becomes negative through this method.
bool PowerGeneratorComponent::TryDecrease() {
  const bool canDecrease = CanDecrease();
  if (canDecrease) --_modulesCount;
  return canDecrease;
}

void PowerGeneratorComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  if (_modulesCount > 0) data.TryAdd(kGenerator, "c", _modulesCount);
}

// Takes the count as stored, without comparing it with MaxModulesCount. Above the limit
// CanIncrease is false, while TryDecrease still works.
void PowerGeneratorComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  _modulesCount = data.RetrieveInt(kGenerator, "c");
}

void Describe(engine::TypeBuilder<ShelterModuleStatus>& t) {
  using enum ShelterModuleStatus;
  t.Value("Ready", Ready);
  t.Value("Building", Building);
}

void ShelterComponent::Describe(engine::TypeBuilder<ShelterComponent>& t) {
  t.TypeId("ShelterComponent").Base<AbstractItemComponent>();
}

void ShelterModuleComponentData::Describe(engine::TypeBuilder<ShelterModuleComponentData>& t) {
  t.Field("IsPowerGeneratorCompatible", &ShelterModuleComponentData::IsPowerGeneratorCompatible);
  t.Field("InitializeOnStart", &ShelterModuleComponentData::InitializeOnStart);
  t.Field("ShelterFoundationId", &ShelterModuleComponentData::ShelterFoundationId);
  t.Field("Status", &ShelterModuleComponentData::Status);
  t.Field("CurrentLevel", &ShelterModuleComponentData::CurrentLevel);
}

// The mark comes from the container whose TryAddRecord and TryGetRecord carry this record.
void ShelterModuleComponent::StoredResourceCompressedDataDto::Describe(
    engine::TypeBuilder<StoredResourceCompressedDataDto>& t) {
  t.TypeId("StoredResourceCompressedDataDto").Mark(ItemDtoAdditionalDataContainer::kRecordMark);
  t.Field("Resources", &StoredResourceCompressedDataDto::Resources).Key(0);
}

// Only the template data is registered as a field; the module's changing state travels through
// CreateDto and ApplyDto.
void ShelterModuleComponent::Describe(engine::TypeBuilder<ShelterModuleComponent>& t) {
  t.TypeId("ShelterModuleComponent").Base<AbstractItemComponent>();
  t.Field("_data", &ShelterModuleComponent::_data);
}

void PowerGeneratorComponentData::Describe(engine::TypeBuilder<PowerGeneratorComponentData>& t) {
  t.Field("MaxModulesCount", &PowerGeneratorComponentData::MaxModulesCount);
}

void PowerGeneratorComponent::Describe(engine::TypeBuilder<PowerGeneratorComponent>& t) {
  t.TypeId("PowerGeneratorComponent").Base<AbstractItemComponent>();
  t.Field("_data", &PowerGeneratorComponent::_data);
}

void InventoryPagesComponentData::Describe(engine::TypeBuilder<InventoryPagesComponentData>& t) {
  t.Field("NewPageTemplates", &InventoryPagesComponentData::NewPageTemplates);
}

void InventoryPagesComponent::Describe(engine::TypeBuilder<InventoryPagesComponent>& t) {
  t.TypeId("InventoryPagesComponent").Base<AbstractItemComponent>();
  t.Field("_data", &InventoryPagesComponent::_data);
}

void RecipeCrafterMarkerComponent::Describe(engine::TypeBuilder<RecipeCrafterMarkerComponent>& t) {
  t.TypeId("RecipeCrafterMarkerComponent").Base<AbstractItemComponent>();
}

void RecipeRecycleMarkerComponent::Describe(engine::TypeBuilder<RecipeRecycleMarkerComponent>& t) {
  t.TypeId("RecipeRecycleMarkerComponent").Base<AbstractItemComponent>();
}

void RecyclerComponent::Describe(engine::TypeBuilder<RecyclerComponent>& t) {
  t.TypeId("RecyclerComponent").Base<AbstractItemComponent>();
}

void WeaponsWorkbenchComponent::Describe(engine::TypeBuilder<WeaponsWorkbenchComponent>& t) {
  t.TypeId("WeaponsWorkbenchComponent").Base<AbstractItemComponent>();
}

}  // namespace items
