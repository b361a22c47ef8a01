/*
 * Describes HealthState for replication and gives a character its body from its equipment. The
 * parts become linked entities of their own, and their health together makes up the overall
 * health.
 */
#include "battle/damage/Health.h"

#include "engine/entity/LinkedEntities.h"
#include "engine/entity/World.h"
#include "engine/replication/LayoutRegistry.h"
#include "items/equipment/Equipment.h"
#include "items/model/Item.h"

namespace battle {

using engine::Entity;

void RegisterHealthLayouts(engine::LayoutRegistry& layouts) {
  layouts.Component<HealthState>("HealthState")
      .Field("DeathTick", &HealthState::DeathTick)
      .Field("LastDamageTick", &HealthState::LastDamageTick)
      .Field("Health", &HealthState::Health, engine::Factor(items::BodyPartState::kQuantization));
}

// The character must already have a HealthState. Slots that are empty or hold no body part are
// skipped.
void AddBodyParts(engine::World& world, Entity character, const items::Equipment& equipment) {
  BodyPartsList parts;
  float health = 0;
  for (const items::EquipmentSlotType slotType : equipment.Settings().BodyPartSlots) {
    const items::Item* item = equipment.GetItemFromSlot(slotType);
    const auto* component = item ? item->GetComponent<items::BodyPartComponent>() : nullptr;
    if (!component) continue;
    const items::BodyPartComponentData& data = component->GetData();
    BodyPart part{.Id = data.BodyPartId,
                  .State = component->BodyPartState(),
                  .ApplyDamageMultiplier = data.ApplyDamageMultiplier,
                  .SpreadDamageMultiplier = data.DamageSpreadMultiplier,
                  .IsSpreadDamageReceiver = data.IsSpreadDamageReceiver,
                  .IsImmortal = data.IsImmortal,
                  .OnDisabledEffect = data.OnDisabledEffect};
    // Brings the status in line with the health before the part is copied into the world.
    part.State.CheckHealthStatus();
    health += part.State.Health;
    const Entity entity = world.Create(part, BodyPartOwner{character});
    engine::AddLinked(world, character, entity);
    parts.Add({entity});
  }
  // A body of one piece: it gets no list and keeps the health it had.
  if (parts.IsEmpty()) return;
  world.Add(character, std::move(parts));
  world.Get<HealthState>(character)->Health = health;
}

}  // namespace battle
