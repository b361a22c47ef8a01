#pragma once

#include <span>
#include <vector>

#include "core/utils/ObjectPool.h"
#include "items/model/IdProvider.h"
#include "items/model/SessionItemsManager.h"
#include "items/spawn/ItemPresets.h"

namespace items {
struct ItemWithContainerDto;
struct ItemWithOptionalContainer;
}  // namespace items

namespace ui {

// Items that only exist for screens: examples of templates, rewards, copies in a cart. They are separate from the
// account's items, and no server gets them. They exist until removed here. An id that exists gives the existing item.
class IUiItemsManager {
 public:
  virtual ~IUiItemsManager() = default;

  virtual items::IItemsManager& Manager() = 0;

  // Returns an item that represents the template, and has the template's id. Null for an empty id.
  virtual items::ItemPtr GetTemplateAsItem(const core::UniqueId& templateId) = 0;
  virtual items::ItemPtr GetItemFromRewardDto(const items::ItemWithContainerDto& rewardDto) = 0;
  virtual items::ItemPtr CreateItemWithOptionalContainer(const items::ItemWithOptionalContainer& description) = 0;
  // Returns an empty list if the items can't be created.
  virtual std::vector<items::ItemPtr> CreateItems(const items::ItemWithOptionalContainer& description) = 0;
  // Copies a real item, usually with the same id. Copies of weapons have the weapon's modules; copies of containers are
  // empty.
  virtual items::ItemPtr CreateItemCopyForUi(const core::UniqueId& itemId, const items::Item& itemPrototype) = 0;

  virtual void Remove(const core::UniqueId& itemId) = 0;
  // Returns false if there is no such item.
  virtual bool TryRemove(const core::UniqueId& itemId) = 0;

  // Items that are created without registration aren't stored here.
  virtual items::ItemPtr CreateWithoutRegistration(const core::UniqueId& templateId) = 0;
  virtual core::PooledCollectionHandle<std::vector<items::ItemPtr>> GetItemsFromPreset(
      std::span<const core::UniqueId> presets) = 0;
};

// Each state of the client with screens has one of these.
class UiItemsManager final : public IUiItemsManager {
 public:
  // Both arguments have to outlive the manager.
  UiItemsManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                 const items::IItemPresetDataRepository& itemPresetDataRepository)
      : _itemTemplatesRepository(itemTemplatesRepository), _itemPresetDataRepository(itemPresetDataRepository) {}

  items::IItemsManager& Manager() override { return _itemsManager; }
  items::ItemPtr GetTemplateAsItem(const core::UniqueId& templateId) override;
  items::ItemPtr GetItemFromRewardDto(const items::ItemWithContainerDto& rewardDto) override;
  items::ItemPtr CreateItemWithOptionalContainer(const items::ItemWithOptionalContainer& description) override;
  std::vector<items::ItemPtr> CreateItems(const items::ItemWithOptionalContainer& description) override;
  items::ItemPtr CreateItemCopyForUi(const core::UniqueId& itemId, const items::Item& itemPrototype) override;
  void Remove(const core::UniqueId& itemId) override { _itemsManager.Erase(itemId); }
  bool TryRemove(const core::UniqueId& itemId) override;
  items::ItemPtr CreateWithoutRegistration(const core::UniqueId& templateId) override;
  core::PooledCollectionHandle<std::vector<items::ItemPtr>> GetItemsFromPreset(
      std::span<const core::UniqueId> presets) override;

 private:
  void CopyStateAndModules(items::Item& copy, const items::Item& prototype);

  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  const items::IItemPresetDataRepository& _itemPresetDataRepository;
  items::IdProvider _idProvider;
  items::SessionItemsManager _itemsManager{_itemTemplatesRepository, _idProvider, false};
};

}  // namespace ui
