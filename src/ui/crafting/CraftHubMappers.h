#pragma once

#include <memory>

#include "engine/locale/LocalizedString.h"
#include "meta/shelter/ShelterModuleFoundationData.h"
#include "ui/crafting/CraftHubViewData.h"
#include "ui/items/screens/information/ItemViewDataMappers.h"

namespace meta {
class LobbyCraftManager;
class ShelterModulesManager;
}  // namespace meta

namespace ui {

class IItemsChecker;

// Shows a module, given by its foundation: its name with its current level.
class ModuleInfoMapper final : public IController<core::UniqueId, ModuleInfoViewData> {
 public:
  // The title contains {module-name} and {module-level}. The second text, with the number, replaces {module-level}.
  ModuleInfoMapper(const meta::ShelterModulesManager& modules, const engine::LocalizedString& moduleTitle,
                   const engine::LocalizedString& moduleLevel);

  void InitializeFrom(const core::UniqueId& foundationId, ModuleInfoViewData& view) override;
  void Clear(ModuleInfoViewData& view) override;

 private:
  const meta::ShelterModulesManager& _modules;
  engine::LocalizedString _moduleTitle;
  const std::shared_ptr<engine::LocalizedString> _moduleName = std::make_shared<engine::LocalizedString>();
  const std::shared_ptr<engine::IntVariable> _moduleLevel = std::make_shared<engine::IntVariable>();
};

// Shows a bench, given by its id, by its first product or, for a recycler, by the first item that it takes apart.
class CraftBenchMapper final : public IController<core::UniqueId, CraftBenchViewData> {
 public:
  CraftBenchMapper(const meta::LobbyCraftManager& craftManager, std::shared_ptr<ItemTemplateInfoController> itemMapper,
                   const Property<bool>& recyclerMode)
      : _craftManager(craftManager), _itemMapper(std::move(itemMapper)), _recyclerMode(recyclerMode) {}

  void InitializeFrom(const core::UniqueId& benchId, CraftBenchViewData& view) override;
  void Clear(CraftBenchViewData& view) override { _itemMapper->Clear(view.Item); }

 private:
  const meta::LobbyCraftManager& _craftManager;
  const std::shared_ptr<ItemTemplateInfoController> _itemMapper;
  const Property<bool>& _recyclerMode;
};

class BenchStatusMapper final : public IController<core::UniqueId, CraftBenchViewData> {
 public:
  BenchStatusMapper(const meta::LobbyCraftManager& craftManager, IItemsChecker& itemsChecker)
      : _craftManager(craftManager), _itemsChecker(itemsChecker) {}

  void InitializeFrom(const core::UniqueId& benchId, CraftBenchViewData& view) override { UpdateStatus(benchId, view); }
  void Clear(CraftBenchViewData& view) override;

  // Changes nothing if the bench is locked or doesn't exist.
  void UpdateStatus(const core::UniqueId& benchId, IBenchStatusView& view) const;

 private:
  const meta::LobbyCraftManager& _craftManager;
  IItemsChecker& _itemsChecker;
};

// Shows how many of an item the player has and needs: 5/3. For a recycler, the number of items that come out.
class ItemInRecipeMapper final : public IController<items::ItemAsResource, ItemResourceViewData> {
 public:
  ItemInRecipeMapper(IItemsChecker& itemsChecker, ItemView::IClickEventsHandler& clickEventsHandler,
                     std::shared_ptr<ItemTemplateInfoController> itemsMapper, const Property<bool>& recycleMode,
                     const Property<int32_t>& multiplier)
      : _itemsChecker(itemsChecker),
        _clickEventsHandler(clickEventsHandler),
        _itemsMapper(std::move(itemsMapper)),
        _recycleMode(recycleMode),
        _multiplier(multiplier) {}

  void InitializeFrom(const items::ItemAsResource& resource, ItemResourceViewData& view) override;
  void Clear(ItemResourceViewData& view) override { _itemsMapper->Clear(view.Item); }

 private:
  IItemsChecker& _itemsChecker;
  ItemView::IClickEventsHandler& _clickEventsHandler;
  const std::shared_ptr<ItemTemplateInfoController> _itemsMapper;
  const Property<bool>& _recycleMode;
  const Property<int32_t>& _multiplier;
};

}  // namespace ui
