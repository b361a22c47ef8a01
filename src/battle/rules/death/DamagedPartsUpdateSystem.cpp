/*
 * Passes the health and status of living characters' body parts to the controllers that display
 * them, and tells a figure's controller which part its character died from. Part values go through
 * a cache kept beside the controller link, so only changes reach the controller. Deaths arrive as
 * event entities and are shown after the parts in the same update.
 */
#include "battle/rules/death/DamagedPartsUpdateSystem.h"

#include <cmath>

#include "battle/rules/damage/DamageMessages.h"
#include "battle/rules/damage/DamagedPartsController.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

void DamagedPartsUpdateSystem::Describe(engine::TypeBuilder<DamagedPartsUpdateSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void DamagedPartsUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("CharacterRagdollSystemGroup").On(engine::WorldKind::Client);
}

void DamagedPartsUpdateSystem::OnCreate() {
  _characters = NewQuery().All<BodyPartsList, DamagedPartsControllerLink>().None<IsDeadState>();
  _deaths = NewQuery().All<IsDeadEvent>().None<RemoteDamageEventProcessSystem::HandledTag>();  // each death only once
}

void DamagedPartsUpdateSystem::OnUpdate() {
  Each(_characters, [this](Entity character) { UpdateParts(character); });
  Each(_deaths, [this](Entity event) { ShowDeath(event); });
}

void DamagedPartsUpdateSystem::UpdateParts(Entity character) {
  auto& [controller, cache] = *GetWorld().Get<DamagedPartsControllerLink>(character);
  // Leaves before the cache is touched, so a controller that becomes ready later still gets the
  // values of all parts.
  if (!controller || !controller->Initialized()) return;
  const BodyPartsList& parts = *GetWorld().Get<BodyPartsList>(character);
  for (int i = 0; i < parts.Count(); ++i) {
    const BodyPart& part = parts[i];
    // Rounds up, so 0.2 health is shown as 1 and a part that still has some never reads 0. A drop
    // from 41.9 to 41.3 stays 42 and causes no call.
    const DamagedPartsControllerLink::PartCache now{static_cast<int32_t>(std::ceil(part.State.Health)),
                                                    part.State.Status};
    const auto place = static_cast<size_t>(i);
    if (place < cache.size() && cache[place] == now) continue;
    // A place beyond the cache counts as changed, so a part's first values are sent even if they
    // equal a default entry.
    if (place >= cache.size()) cache.resize(place + 1);
    cache[place] = now;
    controller->UpdatePartHealthAndStatus(part.Id, now.Health, now.Status);
  }
}

void DamagedPartsUpdateSystem::ShowDeath(Entity event) {
  const IsDeadEvent& death = *GetWorld().Get<IsDeadEvent>(event);
  const engine::SceneObject* figure = FindCompanion(GetWorld(), death.Dead);
  auto* controller = figure ? figure->Find<DamagedPartsController>() : nullptr;
  if (controller && controller->Initialized()) controller->OnDeath(death.BodyPartId);
}

}  // namespace battle
