/*
 * Walks through the components of an item and adds to its entity what they call for.
 * ConvertItemComponents is the entry; it also handles nested items, which come back to it as
 * entities of their own, so an item can have parts within parts. UpdateEquipmentAccess can run
 * alone when only the equipment has become known.
 */
#include "battle/rules/items/ItemRuntimeConverter.h"

#include "battle/rules/items/ItemInteractions.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "items/components/BodyComponents.h"
#include "items/components/ContainerComponents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsManager.h"
#include "net/world/TransformUtils.h"

namespace battle::ItemRuntimeConverter {

using engine::Entity;

static const engine::Logger kLog = engine::Logger::Get("ItemRuntimeConverter");

// Adds an entity for each nested item. These stand for templates: nobody owns or takes them.
static void InitializeNestedItems(engine::World& world, Entity entity, const items::Item& item,
                                  const items::IItemsManager& itemsManager) {
  const auto* nested = item.GetComponent<items::NestedItemsComponent>();
  if (!nested) return;
  for (const core::UniqueId& templateId : nested->ItemTemplateIdList()) {
    const items::Item* itemTemplate = itemsManager.TryGetTemplate(templateId);
    if (!itemTemplate) {
      kLog.Error("Can't find template (TemplateId={templateId}", templateId);
      // An unknown template costs only its own part; the rest of the list is still converted.
      continue;
    }
    const Entity part = world.Create();
    // The parent is set before anything else is added, so the part belongs to the item's entity
    // from the start.
    net::TransformUtils::SetParentForNewEntity(part, entity, world);
    const auto* base = itemTemplate->GetComponent<items::BaseComponent>();
    // A part without a visual name, or in a world without presentation, gets no companion but is
    // converted all the same.
    if (base && !base->DroppedVisualName().empty() && world.HasPresentation())
      world.Add(part,
                HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject, base->DroppedVisualName()});
    // The recursion ends at templates that have no nested items, so templates must not contain
    // each other in a circle.
    ConvertItemComponents(world, part, *itemTemplate, itemsManager);
  }
}

// Leaves the entity as it is when the item has no equipment; an EquipmentAccess that is already
// there isn't taken away.
void UpdateEquipmentAccess(engine::World& world, Entity entity, const items::Item& item) {
  if (const auto* equipment = item.GetComponent<items::EquipmentComponent>())
    world.Add(entity, EquipmentAccess{equipment->EquipmentId()});
}

void ConvertItemComponents(engine::World& world, Entity entity, const items::Item& item,
                           const items::IItemsManager& itemsManager) {
  UpdateEquipmentAccess(world, entity, item);
  TriggerZoneUtils::AddZoneOfItem(world, entity, item);
  ItemInteractions::Update(world, entity, item);
  InitializeNestedItems(world, entity, item, itemsManager);
}

}  // namespace battle::ItemRuntimeConverter
