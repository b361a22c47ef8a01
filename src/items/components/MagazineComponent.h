#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/ItemStatusId.h"

namespace items {

class Item;

struct MagazineComponentData {
  ENGINE_RECORD(MagazineComponentData)
  int32_t CaliberType = 0;
  int32_t Capacity = 0;
  bool InsideWeaponOnlyMode = false;  // built into its weapon: can only be loaded and unloaded there
};

// A column of cartridges, of which the top one leaves first. Loaded cartridges are no items: the magazine knows only
// the template, the statuses and the mass of each. Loading takes cartridges off a stack; for unloading, the caller
// lowers the count and makes or fills a stack.
class MagazineComponent final : public DataComponent<MagazineComponent, MagazineComponentData> {
 public:
  ENGINE_TYPE(MagazineComponent)
  using DataComponent::DataComponent;

  // Successive cartridges of the same template, in the form in which the magazine is stored.
  struct Cartridge {
    ENGINE_RECORD(Cartridge)
    core::UniqueId Id;                           // the cartridges' template
    ItemStatusId Statuses = ItemStatusId::None;  // the statuses that all these cartridges have
    int32_t Count = 0;
    float Mass = 0;  // the mass of one cartridge

    friend bool operator==(const Cartridge&, const Cartridge&) = default;
  };

  struct CartridgesCompressedDataDto {
    ENGINE_RECORD(CartridgesCompressedDataDto)
    std::vector<Cartridge> Cartridges;  // from the bottom to the top
  };

  int32_t Capacity() const { return _data->Capacity; }
  int32_t CaliberType() const { return _data->CaliberType; }
  bool InsideWeaponOnlyMode() const { return _data->InsideWeaponOnlyMode; }

  int32_t CartridgesLeft() const { return _count; }
  bool IsFull() const { return _count == static_cast<int32_t>(_cartridges.size()); }
  bool IsEmpty() const { return _count == 0; }
  // Changes with every loading, so that callers can cache data of the content. Unloading doesn't change it.
  int32_t CartridgesHash() const { return _hash; }
  // Index 0 is the bottom. Returns an empty id for an index out of range.
  core::UniqueId GetCartridgeTemplateIdAt(int32_t cartridgeIndex) const;
  // Returns a cartridge with all fields 0 for an empty magazine.
  Cartridge GetTopCartridgeDataIdAndCount() const;
  float CalculateCartridgesMass() const;

  bool IsInstalledIntoWeapon() const;
  bool IsAmmoChangeSupported() const { return !InsideWeaponOnlyMode() || IsInstalledIntoWeapon(); }

  // Whether any cartridge of that stack (may be null) can be loaded.
  bool CanLoad(const Item* cartridge) const;
  // Takes at most `count` cartridges off the stack, while the magazine has room.
  bool Load(Item& cartridge, int32_t count);
  bool Load(Item& cartridge);
  // Fills the magazine and leaves the stack as it is: for characters with endless ammunition.
  bool FullLoadWithoutReducingCartridgeQuantity(const Item& cartridge);
  // Checks only the room: for items that are made with a full magazine.
  void ForceLoadCartridge(Item& cartridge);

  // During a battle, a magazine has to be removed from its weapon first, unless it is built in.
  bool CanUnload(bool isBattleSession) const;
  // The magazine remembers cartridges above the count: they return when the count is raised again.
  void SetCartridgesCountLeft(int32_t count);

  // The cartridges of the whole column; never empty for a magazine with a capacity.
  std::vector<Cartridge> GetCartridgesData() const;
  // Ignores cartridges above the capacity.
  void UpdateCartridgesDataWith(const std::vector<Cartridge>& cartridges);

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;
  float ContentMass() const override { return CalculateCartridgesMass(); }
  void ChangeContentStatuses(ItemStatusId statuses, StatusMode mode) override;
  void CopyContentFrom(const AbstractItemComponent& source) override;

 protected:
  void OnInitialize() override;

 private:
  struct LoadedCartridge {
    core::UniqueId TemplateId;
    ItemStatusId Statuses = ItemStatusId::None;
    float Mass = 0;
  };

  void LoadFrom(Item& cartridge, int32_t count);
  void Push(const LoadedCartridge& cartridge);
  // Gives the magazine's item the statuses that all its cartridges have.
  void UpdateOwnerStatuses();

  std::vector<LoadedCartridge> _cartridges;  // as many as the capacity; those from _count on are unloaded
  int32_t _count = 0;
  int32_t _hash = 0;
};

}  // namespace items
