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
  bool InsideWeaponOnlyMode = false;  // built into its weapon, without which nothing goes in or out
};

// A column of cartridges, of which the top one leaves first. They are no items in there: of each only its template, its
// statuses and its mass are known. Loading takes them off a stack; unloading is up to the caller, who lowers the count
// and makes or fills a stack.
class MagazineComponent final : public DataComponent<MagazineComponent, MagazineComponentData> {
 public:
  ENGINE_TYPE(MagazineComponent)
  using DataComponent::DataComponent;

  // Neighbours of one template, in the form in which the column is stored.
  struct Cartridge {
    ENGINE_RECORD(Cartridge)
    core::UniqueId Id;                           // of the template
    ItemStatusId Statuses = ItemStatusId::None;  // those that all of them have
    int32_t Count = 0;
    float Mass = 0;  // of one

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
  // Differs after every loading, for those who keep something made of the content. Taking cartridges out leaves it.
  int32_t CartridgesHash() const { return _hash; }
  // From the bottom; empty for an index out of range.
  core::UniqueId GetCartridgeTemplateIdAt(int32_t cartridgeIndex) const;
  // All zero for an empty magazine.
  Cartridge GetTopCartridgeDataIdAndCount() const;
  float CalculateCartridgesMass() const;

  bool IsInstalledIntoWeapon() const;
  bool IsAmmoChangeSupported() const { return !InsideWeaponOnlyMode() || IsInstalledIntoWeapon(); }

  // Whether any cartridge of that stack (may be null) can go in.
  bool CanLoad(const Item* cartridge) const;
  // Takes cartridges off the stack while there is room, at most `count`.
  bool Load(Item& cartridge, int32_t count);
  bool Load(Item& cartridge);
  // For characters that never run out of ammunition.
  bool FullLoadWithoutReducingCartridgeQuantity(const Item& cartridge);
  // Checks nothing but the room; for items that are made with a full magazine.
  void ForceLoadCartridge(Item& cartridge);

  // During a battle, a magazine has to leave its weapon first, unless the weapon can't be without one.
  bool CanUnload(bool isBattleSession) const;
  // Cartridges above the count aren't forgotten: they return when it is raised again.
  void SetCartridgesCountLeft(int32_t count);

  // The whole column; never empty for a magazine that can hold something.
  std::vector<Cartridge> GetCartridgesData() const;
  // What is too much for the capacity is dropped.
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
  // A magazine has only the statuses that all its cartridges have.
  void UpdateOwnerStatuses();

  std::vector<LoadedCartridge> _cartridges;  // as many as it can hold; those from _count on have left
  int32_t _count = 0;
  int32_t _hash = 0;
};

}  // namespace items
