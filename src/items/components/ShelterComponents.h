/*
 * Declares the components that make items into a shelter, its modules and their equipment.
 * Settings that come from a template live in the data records and are read through _data, while
 * the state of a particular module or generator lives in the component's own fields and is saved
 * by its CreateDto and ApplyDto. Components without either are markers: their presence on an item
 * is the whole information.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "core/values/DataRecords.h"
#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "items/data/PriceDto.h"
#include "items/model/AbstractItemComponent.h"

// The shelter and its modules.
namespace items {

class ShelterComponent final : public MarkerComponent<ShelterComponent> {
 public:
  ENGINE_TYPE(ShelterComponent)
};

// ApplyDto casts a stored integer back to this enum, so the numbers must stay as they are. Ready
// is the default and is not written by CreateDto.
enum class ShelterModuleStatus : int32_t { Ready = 0, Building = 1 };
void Describe(engine::TypeBuilder<ShelterModuleStatus>& t);

// The last three values are copied into the component only when InitializeOnStart is set;
// IsPowerGeneratorCompatible is read from here at any time.
struct ShelterModuleComponentData {
  ENGINE_RECORD(ShelterModuleComponentData)
  bool IsPowerGeneratorCompatible = false;
  bool InitializeOnStart = false;  // new modules start with the values below
  core::UniqueId ShelterFoundationId;
  ShelterModuleStatus Status = ShelterModuleStatus::Ready;
  int32_t CurrentLevel = 0;
};

// A module that is built on one of the shelter's foundations.
class ShelterModuleComponent final : public DataComponent<ShelterModuleComponent, ShelterModuleComponentData> {
 public:
  ENGINE_TYPE(ShelterModuleComponent)
  using DataComponent::DataComponent;

  // Wraps the resource list as one record so that it can be stored under a single key. An unset
  // list is read as an empty one.
  struct StoredResourceCompressedDataDto {
    ENGINE_RECORD(StoredResourceCompressedDataDto)
    std::optional<std::vector<core::CountedUniqueId>> Resources;
  };

  // The owner id and the short keys below identify saved values. After a change to one of them,
  // ApplyDto no longer finds what was saved under the old text.
  static constexpr std::string_view kOwnerId = "ShelterModuleComponent";
  static constexpr std::string_view kIsPowerGeneratorConnected = "pgc";
  static constexpr std::string_view kShelterModuleFoundationId = "smf";
  static constexpr std::string_view kStatus = "s";
  static constexpr std::string_view kWillBeReadyAtUtc = "wbr";
  static constexpr std::string_view kCurrentLevel = "cl";
  static constexpr std::string_view kStoredResources = "sr";

  // Separate from the generator's own count: setting this flag does not change a
  // PowerGeneratorComponent.
  bool IsPowerGeneratorConnected = false;
  core::UniqueId ShelterModuleFoundationId;
  ShelterModuleStatus Status = ShelterModuleStatus::Ready;
  std::optional<engine::UtcTime> WillBeReadyAtUtc;  // while the module is being built
  int32_t CurrentLevel = 0;
  // StoreResource keeps one entry per template, and lookups stop at the first match, so entries
  // added directly should keep to that.
  std::vector<core::CountedUniqueId> StoredResources;  // already brought for building the next level

  bool IsPowerGeneratorCompatible() const { return _data->IsPowerGeneratorCompatible; }
  // Looks at the level alone: a level 1 module whose Status is Building still counts as built.
  bool IsModuleBuilt() const { return CurrentLevel > 0; }
  // Gives 0 for a resource that was never stored.
  int32_t GetSentResourceCount(const core::UniqueId& itemTemplateId) const;
  void StoreResource(const core::UniqueId& itemTemplateId, int32_t count);
  // Whether exactly the needed amount is stored. Players can't bring more than that.
  bool HasEnoughStored(const ItemAsResource& resource) const;
  bool HasEnoughStored(std::span<const ItemAsResource> resources) const;

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 protected:
  void OnInitialize() override;
};

struct PowerGeneratorComponentData {
  ENGINE_RECORD(PowerGeneratorComponentData)
  int32_t MaxModulesCount = 0;
};

// Supplies a certain number of modules with power.
class PowerGeneratorComponent final : public DataComponent<PowerGeneratorComponent, PowerGeneratorComponentData> {
 public:
  ENGINE_TYPE(PowerGeneratorComponent)
  using DataComponent::DataComponent;

  int32_t MaxModulesCount() const { return _data->MaxModulesCount; }
  int32_t ModulesCount() const { return _modulesCount; }
  // Together with CanDecrease this keeps the Try methods within 0 and MaxModulesCount. A limit of
  // 0 allows no module at all.
  bool CanIncrease() const { return _modulesCount < MaxModulesCount(); }
  bool CanDecrease() const { return _modulesCount > 0; }
  bool TryIncrease();
  bool TryDecrease();

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 private:
  // Only this count is saved; the limit comes from the template. The generator does not record
  // which modules it supplies.
  int32_t _modulesCount = 0;
};

struct InventoryPagesComponentData {
  ENGINE_RECORD(InventoryPagesComponentData)
  std::vector<core::UniqueId> NewPageTemplates;
};

// For a shelter module: adds pages of these templates to the inventory when the module is built.
class InventoryPagesComponent final : public DataComponent<InventoryPagesComponent, InventoryPagesComponentData> {
 public:
  ENGINE_TYPE(InventoryPagesComponent)
  using DataComponent::DataComponent;

  // Returns a reference to the template's list, not a copy.
  const std::vector<core::UniqueId>& NewPageTemplates() const { return _data->NewPageTemplates; }
};

// --- Markers for filters and screens

class RecipeCrafterMarkerComponent final : public MarkerComponent<RecipeCrafterMarkerComponent> {
 public:
  ENGINE_TYPE(RecipeCrafterMarkerComponent)
};

// Has no data or state of its own, so code can only test whether an item has it.
class RecipeRecycleMarkerComponent final : public MarkerComponent<RecipeRecycleMarkerComponent> {
 public:
  ENGINE_TYPE(RecipeRecycleMarkerComponent)
};

class RecyclerComponent final : public MarkerComponent<RecyclerComponent> {
 public:
  ENGINE_TYPE(RecyclerComponent)
};

class WeaponsWorkbenchComponent final : public MarkerComponent<WeaponsWorkbenchComponent> {
 public:
  ENGINE_TYPE(WeaponsWorkbenchComponent)
};

}  // namespace items
