/*
 * Compares the state of each gate's object with its open state in every update, and passes changes
 * on to the navigation mesh. The mesh is used without a null check, which relies on the Requires
 * in Place.
 */
#include "ai/navigation/NavmeshGateSystem.h"

#include "ai/navigation/MapAuthoring.h"
#include "battle/rules/world/InteractiveObject.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

void NavmeshGateSystem::Describe(engine::TypeBuilder<NavmeshGateSystem>& t) {
  t.Base<engine::System>();
}
void NavmeshGateSystem::Place(engine::SystemPlace& p) {
  p.In("AiDataCollectingSystemGroup").On(engine::WorldKind::Server).Requires<MapNavMesh>();
}

void NavmeshGateSystem::OnCreate() {
  _gates = NewQuery().All<NavmeshGate, battle::InteractiveObject>();
}

void NavmeshGateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_gates, [&](engine::Entity entity) {
    NavmeshGate& gate = *world.Get<NavmeshGate>(entity);
    const bool isOpen = world.Get<battle::InteractiveObject>(entity)->CurrentStateId == gate.OpenStateId;
    // An unset IsOpen equals neither true nor false, so the first update always sets the lock.
    if (gate.IsOpen == isOpen) return;
    gate.IsOpen = isOpen;
    world.Single<MapNavMesh>()->Mesh->SetDoorsLocked(gate.Ground, !isOpen);
  });
}

}  // namespace ai
