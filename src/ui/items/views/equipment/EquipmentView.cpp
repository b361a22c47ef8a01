/*
 * Builds a loadout's slot views from configurations and recycles them through one pool for each
 * parent object. InjectFrom has to run first, because it creates the pools that AddEquipSlotView
 * draws from. Added slots are tracked in _equipSlots, which the lookups search in order, and Clear
 * hands them back to their pools for the next loadout.
 */
#include "ui/items/views/equipment/EquipmentView.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Layout.h"
#include "ui/items/views/equipment/EquipSlotView.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

void EquipmentView::EquipSlotConfiguration::Describe(engine::TypeBuilder<EquipSlotConfiguration>& t) {
  t.Field("Type", &EquipSlotConfiguration::Type);
  t.Field("Parent", &EquipSlotConfiguration::Parent);
  t.Field("Template", &EquipSlotConfiguration::Template);
}

void EquipmentView::Describe(engine::TypeBuilder<EquipmentView>& t) {
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_configurations", &EquipmentView::_configurations);
  t.Field("_defaultConfiguration", &EquipmentView::_defaultConfiguration);
  t.Field("_slotsRoot", &EquipmentView::_slotsRoot);
}

void EquipmentView::InjectFrom(engine::Scope& scope) {
  for (const EquipSlotConfiguration& configuration : _configurations) AddPool(configuration, scope);
  AddPool(_defaultConfiguration, scope);
}

void EquipmentView::AddPool(const EquipSlotConfiguration& configuration, engine::Scope& scope) {
  // A configuration without a template gets no pool here, so AddEquipSlotView returns null for its
  // type unless another configuration has made a pool for the same parent.
  if (!configuration.Template) return;
  Pool* pool = FindPool(configuration.Parent.Get());
  if (!pool) pool = &_equipSlotViewPools.emplace_back(configuration.Parent.Get());
  pool->slots = GrowOnlyBehaviourPool(configuration.Template);
  pool->slots.SetContainer(scope);
}

EquipmentView::Pool* EquipmentView::FindPool(const engine::SceneObject* parent) {
  const auto pool = std::ranges::find(_equipSlotViewPools, parent, &Pool::parent);
  return pool != _equipSlotViewPools.end() ? &*pool : nullptr;
}

EquipSlotView* EquipmentView::AddEquipSlotView(items::EquipmentSlotType slotType) {
  const auto own = std::ranges::find(_configurations, slotType, &EquipSlotConfiguration::Type);
  // The default applies only if the type has no entry at all; an entry without a pool doesn't fall
  // back to it.
  const EquipSlotConfiguration& configuration = own != _configurations.end() ? *own : _defaultConfiguration;
  Pool* pool = FindPool(configuration.Parent.Get());
  if (!pool) return nullptr;
  auto& slot = pool->slots.Instantiate<EquipSlotView>(*pool->parent);
  slot.SetSlotType(slotType);
  _equipSlots.push_back(&slot);
  return &slot;
}

void EquipmentView::Clear() {
  for (EquipSlotView* slot : _equipSlots) {
    // Cleared first, so that a slot waiting in the pool keeps no handler from its previous use.
    slot->EventHandler = nullptr;
    // The pool is found through the slot's current parent, so a slot has to stay under the parent
    // it was created in.
    FindPool(slot->Parent())->slots.Destroy(slot->Object());
  }
  _equipSlots.clear();
}

void EquipmentView::RefreshSlotsView() {
  if (_slotsRoot) engine::RebuildNow(*_slotsRoot);
}

// Matches the index that each slot reports, not its position in _equipSlots.
EquipSlotView* EquipmentView::GetSlotView(int32_t slotIndex) const {
  const auto slot = std::ranges::find(_equipSlots, slotIndex, &EquipSlotView::SlotIndex);
  return slot != _equipSlots.end() ? *slot : nullptr;
}

EquipSlotView* EquipmentView::FindEquipSlotWithItem(const core::UniqueId& itemId) const {
  const auto slot =
      std::ranges::find_if(_equipSlots, [&](const EquipSlotView* slot) { return slot->ItemView().ItemId() == itemId; });
  return slot != _equipSlots.end() ? *slot : nullptr;
}

}  // namespace ui
