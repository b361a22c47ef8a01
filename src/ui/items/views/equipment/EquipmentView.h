#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "engine/scope/EntryPoints.h"
#include "items/equipment/EquipmentSlotType.h"
#include "ui/framework/BaseView.h"
#include "ui/framework/GrowOnlyBehaviourPool.h"

namespace engine {
class RectTransform;
}

namespace ui {

class EquipSlotView;

// The slots of a loadout, each in the place that the template has for its type. They are used again when another
// loadout is shown.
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

  // The last one in its place. Null when the template has no place for that type.
  EquipSlotView* AddEquipSlotView(items::EquipmentSlotType slotType);
  void Clear();
  void RefreshSlotsView();

  // Those that are shown, in the order in which they were added.
  const std::vector<EquipSlotView*>& Slots() const { return _equipSlots; }
  // Null when there is none.
  EquipSlotView* GetSlotView(int32_t slotIndex) const;
  EquipSlotView* FindEquipSlotWithItem(const core::UniqueId& itemId) const;

 private:
  // One for each parent.
  struct Pool {
    engine::SceneObject* parent;
    GrowOnlyBehaviourPool slots;
  };
  void AddPool(const EquipSlotConfiguration& configuration, engine::Scope& scope);
  Pool* FindPool(const engine::SceneObject* parent);

  std::vector<EquipSlotConfiguration> _configurations;
  EquipSlotConfiguration _defaultConfiguration;  // for all other types
  engine::Ref<engine::RectTransform> _slotsRoot;
  std::vector<Pool> _equipSlotViewPools;
  std::vector<EquipSlotView*> _equipSlots;
};

}  // namespace ui
