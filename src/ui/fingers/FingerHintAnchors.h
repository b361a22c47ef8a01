#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "items/components/RepairComponents.h"
#include "meta/guidance/FingerHints.h"

namespace items {
class IAccountItemsProvider;
class Item;
}  // namespace items

namespace ui {

class EquipSlotView;
class FingerHintAnchorsManager;
class ItemView;
class UiElementComponent;

// What anchors ask to find out whether an element is the one that is meant.
class IFingerHintDataProvider {
 public:
  virtual ~IFingerHintDataProvider() = default;
  virtual const items::IAccountItemsProvider* GetAccountItemsProvider() const = 0;
  virtual const items::Item* FindItem(const core::UniqueId& itemId) const = 0;
  virtual bool HasInteractiveActionType(items::InteractiveActionType actionType) const = 0;
};

// Makes an element of a screen a place to which fingers can point: a button, an item's cell, an equipment slot.
class FingerHintAnchorComponent final : public engine::Component {
 public:
  ENGINE_TYPE(FingerHintAnchorComponent)

  int32_t AnchorId() const { return _anchorId; }
  bool IsCompatible(const meta::AbstractFingerHintAnchor& anchor, const IFingerHintDataProvider& dataProvider) const;

  void OnCreate() override;
  void OnEnable() override { Report(); }
  void OnDisable() override { Report(); }
  void OnDestroy() override;

 private:
  void Report();

  int32_t _anchorId = 0;
  engine::Ref<FingerHintAnchorsManager> _manager;  // the one above the element when it was created
  engine::Ref<EquipSlotView> _slotView;            // what the element is a part of
  engine::Ref<ItemView> _itemView;
  engine::Ref<UiElementComponent> _uiElement;
};

// The visible anchors of all screens of a UiManager. Belongs on the UiManager's object.
class FingerHintAnchorsManager final : public engine::Component {
 public:
  ENGINE_TYPE(FingerHintAnchorsManager)

  void SetVisible(const FingerHintAnchorComponent& anchor, bool visible);
  // The first visible element that is meant; null if there is none.
  const FingerHintAnchorComponent* TryGetVisibleFingerHintAnchor(const meta::AbstractFingerHintAnchor& anchor,
                                                                 const IFingerHintDataProvider& dataProvider) const;
  bool HasChanges() const { return _hasChanges; }
  void ClearChanges() { _hasChanges = false; }

 private:
  std::vector<const FingerHintAnchorComponent*> _visibleAnchors;
  bool _hasChanges = false;
};

}  // namespace ui
