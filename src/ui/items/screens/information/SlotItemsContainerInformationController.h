#pragma once

#include <optional>
#include <vector>

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "engine/base/OrderedMap.h"
#include "engine/locale/LocalizedString.h"
#include "engine/ui/Layout.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"
#include "ui/items/views/equipment/SlotsInfoAsset.h"

namespace items {
class Item;
class SlotItemsContainer;
}  // namespace items

namespace ui {

class IItemSelectionController;
class ItemSlotController;
class ScrollViewAutoScrollTo;

// The modules of a weapon: a tile for each of its slots, and for each slot of its modules. Tiles accept items that the
// player drops on them, or holds while tapping them. Guidelines can point at a tile.
class SlotItemsContainerInformationController final : public GenericController<BaseView>,
                                                      public battle::IQuestUiElementGuidelineController {
 public:
  ENGINE_TYPE(SlotItemsContainerInformationController)

  void InjectFrom(engine::Scope& scope) override;
  // The selection controller has to outlive this object.
  void InitializeFrom(IItemSelectionController& itemSelectionController) {
    _itemSelectionController = &itemSelectionController;
  }
  // Only shows itself for items with slots. With `hideInSlotContainer`, hides itself for an item that is a module.
  void InitializeFrom(items::Item& item, bool enableInteraction, bool hasSlots, bool hideInSlotContainer);

  void OnAddToGuidelineManager(battle::IQuestGuidelineManager*) override {}
  engine::SceneObject* GetElementObject() override { return &Object(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override {
    return _lastElementObjectWithEnabledGuideline.Get();
  }
  void SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) override;

 private:
  using Slots = engine::OrderedMap<int32_t, items::SlotItemsContainer*>;  // by the type of the slot

  void SetupModules(items::Item& item);
  void ClearModules();
  void AddModule(items::SlotItemsContainer& container, int32_t slotType, const engine::LocalizedString& name,
                 const engine::AssetRef<engine::Sprite>& icon);
  void SetupScrollArea(size_t slotsCount);
  void UpdateGuideline();

  engine::Ref<engine::SceneObject> _modulesRoot;
  engine::Ref<engine::GridGroup> _modulesGrid;  // the tiles are its children
  engine::Ref<engine::LayoutElement> _scrollElement;
  engine::Ref<ScrollViewAutoScrollTo> _autoScrollTo;
  int32_t _maxModuleRowCount = 2;  // the number of visible rows; more rows are scrolled
  GrowOnlyBehaviourPool _modulesPool;
  SlotsInfoAsset::SlotInfo _defaultInfo;  // for slots that the asset doesn't describe
  engine::AssetRef<SlotsInfoAsset> _slotsInfo;

  IItemSelectionController* _itemSelectionController = nullptr;
  bool _enableInteraction = false;
  std::vector<ItemSlotController*> _weaponModuleList;  // the tiles, in the order of the grid
  std::optional<int32_t> _guidelineSlotType;           // the slot type at which a guideline points
  engine::Ref<engine::SceneObject> _lastElementObjectWithEnabledGuideline;
};

}  // namespace ui
