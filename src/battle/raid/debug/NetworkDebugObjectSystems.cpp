/*
 * Carries debug markers from a server's NetworkDebugManager to scene objects on clients. In each
 * active tick the server writes the manager's list onto pooled entities, empties the list and
 * switches the spare entities off. A client first gives each new marker entity a companion asset;
 * once the companion can be found, every update passes the marker's state to its controller.
 */
#include "battle/raid/debug/NetworkDebugObjectSystems.h"

#include "battle/raid/debug/NetworkDebugObject.h"
#include "battle/raid/debug/NetworkDebugObjectController.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;

void NetworkDebugObjectSystemGroup::Describe(engine::TypeBuilder<NetworkDebugObjectSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void NetworkDebugObjectSystemGroup::Place(engine::SystemPlace& p) {
  p.In("SimulationGroup").After("AfterPredictionSystemGroup").Before("TransformGroup").On(engine::WorldKind::Server);
}

// --- Servers

void NetworkDebugObjectServerSystem::Describe(engine::TypeBuilder<NetworkDebugObjectServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void NetworkDebugObjectServerSystem::Place(engine::SystemPlace& p) {
  p.In("NetworkDebugObjectSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}

void NetworkDebugObjectServerSystem::InjectFrom(engine::Scope& scope) {
  // The manager is optional: without one, OnUpdate returns at once.
  _manager = scope.TryGet<NetworkDebugManager>();
}

void NetworkDebugObjectServerSystem::OnUpdate() {
  if (!_manager || !_manager->IsActive()) return;
  engine::World& world = GetWorld();
  size_t used = 0;
  _manager->Traverse([&](const NetworkDebugManager::DebugObjectData& data) {
    // Entities are matched to the data by position in the list alone. With a pool of 3 and 5
    // markers, the first three are reused and two are instantiated.
    if (used == _pool.size()) _pool.push_back(world.Instantiate(FindNetworkDebugObjectTemplate(world)));
    const Entity marker = _pool[used++];
    *world.Get<NetworkDebugObject>(marker) = {static_cast<int32_t>(data.ObjectType), data.Color, data.Scale, true};
    world.Get<engine::Position>(marker)->value = data.Position;
    world.Get<engine::Rotation>(marker)->value = data.Rotation;
  });
  // The list is used up here, so a marker that isn't added again disappears in the next active
  // tick.
  _manager->Clear();
  // Spare entities are disabled, not destroyed, so that they can be used again. Enabled is
  // replicated, which lets clients hide their objects.
  for (; used < _pool.size(); ++used) *world.Get<NetworkDebugObject>(_pool[used]) = {0, {0, 0, 0, 0}, {}, false};
}

// --- Clients

void NetworkDebugObjectClientSystem::Describe(engine::TypeBuilder<NetworkDebugObjectClientSystem>& t) {
  t.Base<engine::System>();
}
void NetworkDebugObjectClientSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client);
}

void NetworkDebugObjectClientSystem::OnCreate() {
  // Adding the asset component takes an entity out of this query, so each marker is set up once.
  _newMarkers = NewQuery().All<NetworkDebugObject>().None<HybridCompanionAssetTemplate>();
  _markers = NewQuery().All<NetworkDebugObject, HybridCompanionLink>();
}

void NetworkDebugObjectClientSystem::OnUpdate() {
  Each(_newMarkers, [this](Entity entity) {
    GetWorld().Add(entity, HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject,
                                                        "Gameplay/NetworkDebugObject"});
  });
  Each(_markers, [this](Entity entity) {
    engine::SceneObject* object = FindCompanion(GetWorld(), entity);
    // The companion may not be there yet; the marker stays in the query and is tried again in the
    // next update.
    if (!object) return;
    const NetworkDebugObject& marker = *GetWorld().Get<NetworkDebugObject>(entity);
    object->SetActive(marker.Enabled);
    // A disabled marker has had its fields reset, so its view isn't applied to the hidden object.
    auto* controller = marker.Enabled ? object->Find<NetworkDebugObjectController>() : nullptr;
    if (controller) controller->SetView(marker.ViewIndex, marker.Color, marker.Scale);
  });
}

}  // namespace battle
