#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/containers/ItemSlot.h"
#include "items/model/AbstractItemComponent.h"

// Modules that are attached to firearms, and the slots for them.
namespace items {

enum class WeaponSlotType : int32_t {
  Magazine = 1,
  Sight = 2,
  Suppressor = 3,
  Grip = 4,
  Barrel = 5,
  Butt = 6,
  TacticalHandle = 7,
  Mount = 8,
  Receiver = 9
};
void Describe(engine::TypeBuilder<WeaponSlotType>& t);

// A slot for a module, as design data describes it.
struct WeaponModuleSlot {
  ENGINE_RECORD(WeaponModuleSlot)
  WeaponSlotType Type{};
  bool IsRequiredToEquip = false;        // the weapon can't be equipped with this slot empty
  core::UniqueId DefaultItemTemplateId;  // the module of weapons that are found in raids
  ItemsFilterPtr ItemsFilter;

  // Makes item slots for a container, in the same order. They give everybody full access.
  static std::vector<ItemSlot> GetModificationsAsItemSlots(const std::vector<WeaponModuleSlot>& modificationSlots);
  // Makes a slot container whose content everybody can see.
  static std::unique_ptr<IItemsContainer> CreateContainer(Item& owner,
                                                          const std::vector<WeaponModuleSlot>& modificationSlots);
  // The module slots of a firearm or a module; null for other items.
  static const std::vector<WeaponModuleSlot>* GetModificationSlots(const Item& item);
  // Whether the item is in a module slot that mustn't be empty.
  static bool IsRequiredWhereItIs(const Item& item);
};

struct WeaponModuleComponentData {
  ENGINE_RECORD(WeaponModuleComponentData)
  std::vector<WeaponModuleSlot> ModificationSlots;
};

// A module that has slots for other modules, such as a mount for a sight.
class WeaponModuleComponent final : public DataComponent<WeaponModuleComponent, WeaponModuleComponentData>,
                                    public IContainerProvider {
 public:
  ENGINE_TYPE(WeaponModuleComponent)
  using DataComponent::DataComponent;

  const std::vector<WeaponModuleSlot>& ModificationSlots() const { return _data->ModificationSlots; }
  bool ShowsContent() const override { return true; }
  std::unique_ptr<IItemsContainer> InitializeContainer(Item& owner) override;
};

enum class AimDownSightMode : int32_t { ThirdPerson = 0, FirstPerson = 1 };
void Describe(engine::TypeBuilder<AimDownSightMode>& t);

struct SightComponentData {
  ENGINE_RECORD(SightComponentData)
  int32_t NormalCrosshairType = 0;
  int32_t AimedCrosshairType = 0;
  items::AimDownSightMode AimDownSightMode = items::AimDownSightMode::ThirdPerson;
  float Magnification = 0;
};

class SightComponent final : public DataComponent<SightComponent, SightComponentData> {
 public:
  ENGINE_TYPE(SightComponent)
  using DataComponent::DataComponent;

  int32_t NormalCrosshairType() const { return _data->NormalCrosshairType; }
  int32_t AimedCrosshairType() const { return _data->AimedCrosshairType; }
  items::AimDownSightMode AimDownSightMode() const { return _data->AimDownSightMode; }
  float Magnification() const { return _data->Magnification; }
  bool MagnificationIsHidden() const { return AimDownSightMode() != items::AimDownSightMode::FirstPerson; }
};

// Marks suppressors.
class SilencerComponent final : public MarkerComponent<SilencerComponent> {
 public:
  ENGINE_TYPE(SilencerComponent)
};

struct FirearmTacticalHandleComponentData {
  ENGINE_RECORD(FirearmTacticalHandleComponentData)
  int32_t TacticalHandleAnimationType = 0;
};

// Changes the way in which characters hold the firearm.
class FirearmTacticalHandleComponent final
    : public DataComponent<FirearmTacticalHandleComponent, FirearmTacticalHandleComponentData> {
 public:
  ENGINE_TYPE(FirearmTacticalHandleComponent)
  using DataComponent::DataComponent;

  int32_t TacticalHandleAnimationType() const { return _data->TacticalHandleAnimationType; }
};

}  // namespace items
