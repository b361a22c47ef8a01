/*
 * Supplies the data that the door systems work with. Conversion turns a designer's DoorAuthoring
 * into components, with different ones for server and client, while the template and layout define
 * the replicated entity that stands for a door. The key search goes through a player's equipment,
 * slot by slot and into containers, for an item that opens a given door.
 */
#include "battle/rules/world/Doors.h"

#include "engine/bridge/Conversion.h"
#include "engine/bridge/MapFiles.h"
#include "engine/bridge/TransformCopy.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/AccessComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/IItemsContainer.h"

namespace battle {

using items::Item;

void Describe(engine::TypeBuilder<DoorRotationAlongBlueAxis>& t) {
  t.Value("Clockwise", DoorRotationAlongBlueAxis::Clockwise);
  t.Value("Counterclockwise", DoorRotationAlongBlueAxis::Counterclockwise);
}

void RegisterDoorLayouts(engine::LayoutRegistry& layouts) {
  layouts.Component<NetworkDoor>("NetworkDoor")
      .Field("Id", &NetworkDoor::Id)
      .Field("Locked", &NetworkDoor::Locked)
      .Version(0xda17a65f6d4853ec);
}

void AddNetworkDoorTemplate(engine::World& world) {
  // Copies start with these components. DoorLinkingServerSystem writes to Position, Rotation and
  // NetworkDoor of a new copy without checking for them, so they have to stay in this list.
  const engine::Entity door =
      world.Create(engine::IsTemplate(), engine::Position(), engine::Rotation(), engine::WorldMatrix(), NetworkDoor(),
                   engine::ReplicaSettings{.name = "NetworkDoor"});
  world.Net().GetReplicas().AddTemplate(door);
  world.SetSingle(NetworkDoorTemplate{door});
}

// --- Keys

static Item* FindKey(Item& item, const items::IItemStatusProvider& statuses, const core::UniqueId& keyTemplateId) {
  static const core::UniqueId masterKey = *core::UniqueId::Parse("2ad27ee9-bf0b-47d7-b44b-b229a8d251a6");
  // Compared before anything else and without asking for a KeyComponent, so the master key also
  // opens doors whose key template is empty.
  if (item.TemplateId() == masterKey) return &item;
  if (item.TemplateId() == keyTemplateId && item.HasComponent<items::KeyComponent>()) return &item;
  // The item itself has been checked by now; this only decides whether to look inside. Containers
  // that the player hasn't inspected stay closed to the search, and so do firearms.
  if (!item.IsContainer() || !statuses.IsInspected(item.Id()) || item.HasComponent<items::FirearmComponent>())
    return nullptr;
  // Goes depth first: a key deep inside the first item is found before one that lies directly
  // beside that item.
  for (Item& inside : item.Container()->GetItems(false))
    if (Item* key = FindKey(inside, statuses, keyTemplateId)) return key;
  return nullptr;
}

Item* DoorsSystemUtils::FindKey(const items::IAccountItemsProvider& itemsProvider,
                                const core::UniqueId& keyTemplateId) {
  const items::Equipment* equipment = itemsProvider.Equipment();
  // The lowest slot with a key wins. Null equipment ends the loop before its first step, and empty
  // slots are skipped.
  for (int32_t slot = 0; equipment && slot < equipment->SlotsCount(); ++slot)
    if (Item* item = equipment->GetItemFromSlot(slot))
      if (Item* key = battle::FindKey(*item, itemsProvider.ItemStatusProvider(), keyTemplateId)) return key;
  return nullptr;
}

// --- DoorAuthoring

void DoorAuthoring::Describe(engine::TypeBuilder<DoorAuthoring>& t) {
  t.Base<Component>().Mark(engine::kConvertsOnLoad);
  t.Field("_isLocked", &DoorAuthoring::_isLocked);
  t.Field("_keyTemplateId", &DoorAuthoring::_keyTemplateId);
  t.Field("_rotationAlongBlueAxis", &DoorAuthoring::_rotationAlongBlueAxis);
  t.Field("_closeStateId", &DoorAuthoring::_closeStateId);
  t.Field("_openStateId", &DoorAuthoring::_openStateId);
  t.Field("_lockedStateId", &DoorAuthoring::_lockedStateId);
}

void DoorAuthoring::Convert(engine::ConvertContext& context) {
  // Filled by position: the three state ids are all int32_t, so a wrong order would still compile.
  // An unlocked door drops its key template.
  context.Add(Door{_isLocked ? _keyTemplateId : core::UniqueId::Empty, _closeStateId, _openStateId, _lockedStateId,
                   _rotationAlongBlueAxis});
  context.Add<engine::Velocity>();  // physics treats the door's leaf as a moving body
  // Door itself doesn't record that it begins locked. DoorLinkingServerSystem turns this tag into
  // the locked state and then removes it.
  if (_isLocked && !context.IsClient()) context.Add<DoorLockedServerInitializationTag>();
  if (!context.IsClient()) return;
  // Only clients need the link to the scene object's transform, which lets the object follow the
  // entity's pose.
  context.Add(engine::Ref<engine::Transform>(&context.Object().GetTransform()));
  context.Add<engine::CopyToObject>();
}

}  // namespace battle
