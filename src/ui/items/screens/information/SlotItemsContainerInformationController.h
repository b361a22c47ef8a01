#pragma once

#include <optional>
#include <vector>

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "engine/base/OrderedMap.h"
#include "engine/locale/LocalizedString.h"
#include "engine/ui/Layout.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/GrowOnlyBehaviourPool.h"
#include "ui/items/views/equipment/SlotsInfoAsset.h"

namespace items {
class Item;
class SlotItemsContainer;
}  // namespace items

namespace ui {

class IItemSelectionController;
class ItemSlotController;
class ScrollViewAutoScrollTo;

// The modules of a weapon: a tile for each of its slots, and for those of its modules. Tiles take what is dropped or
// tapped on them. Guidelines can point at one of them.
class SlotItemsContainerInformationController final : public GenericController<BaseView>,
                                                      public battle::IQuestUiElementGuidelineController {
 public:
  ENGINE_TYPE(SlotItemsContainerInformationController)

  void InjectFrom(engine::Scope& scope) override;
  // Has to outlive it.
  void InitializeFrom(IItemSelectionController& itemSelectionController) {
    _itemSelectionController = &itemSelectionController;
  }
  // Shows itself only for an item with slots, and with `hideInSlotContainer` not for one that is a module itself.
  void InitializeFrom(items::Item& item, bool enableInteraction, bool hasSlots, bool hideInSlotContainer);

  void OnAddToGuidelineManager(battle::IQuestGuidelineManager*) override {}
  engine::SceneObject* GetElementObject() override { return &Object(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override {
    return _lastElementObjectWithEnabledGuideline.Get();
  }
  void SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) override;

 private:
  using Slots = engine::OrderedMap<int32_t, items::SlotItemsContainer*>;  // by type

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
  int32_t _maxModuleRowCount = 2;  // more are scrolled
  GrowOnlyBehaviourPool _modulesPool;
  SlotsInfoAsset::SlotInfo _defaultInfo;  // for slots that the asset doesn't describe
  engine::AssetRef<SlotsInfoAsset> _slotsInfo;

  IItemSelectionController* _itemSelectionController = nullptr;
  bool _enableInteraction = false;
  std::vector<ItemSlotController*> _weaponModuleList;  // the tiles, as they stand
  std::optional<int32_t> _guidelineSlotType;           // at which a guideline points
  engine::Ref<engine::SceneObject> _lastElementObjectWithEnabledGuideline;
};

}  // namespace ui
