#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/EquipmentSlotType.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"

namespace engine {
class RectTransform;
}

namespace ui {

class EquipSlotView;

// The slots of a loadout, each in the place that the template has for the slot's type. The slots' views are reused when
// another loadout is shown.
class EquipmentView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(EquipmentView)

  struct EquipSlotConfiguration {
    ENGINE_RECORD(EquipSlotConfiguration)
    items::EquipmentSlotType Type = items::EquipmentSlotType::None;
    engine::Ref<engine::SceneObject> Parent;
    engine::AssetRef<engine::Template> Template;
  };

  void InjectFrom(engine::Scope& scope) override;

  // Adds a slot as the last one in its place. Returns null if the template has no place for the type.
  EquipSlotView* AddEquipSlotView(items::EquipmentSlotType slotType);
  void Clear();
  void RefreshSlotsView();

  // The visible slots, in the order of adding.
  const std::vector<EquipSlotView*>& Slots() const { return _equipSlots; }
  // Returns null if there is no such slot.
  EquipSlotView* GetSlotView(int32_t slotIndex) const;
  EquipSlotView* FindEquipSlotWithItem(const core::UniqueId& itemId) const;

 private:
  // The reusable slots of one parent.
  struct Pool {
    engine::SceneObject* parent;
    GrowOnlyBehaviourPool slots;
  };
  void AddPool(const EquipSlotConfiguration& configuration, engine::Scope& scope);
  Pool* FindPool(const engine::SceneObject* parent);

  std::vector<EquipSlotConfiguration> _configurations;
  EquipSlotConfiguration _defaultConfiguration;  // for types without their own configuration
  engine::Ref<engine::RectTransform> _slotsRoot;
  std::vector<Pool> _equipSlotViewPools;
  std::vector<EquipSlotView*> _equipSlots;
};

}  // namespace ui
