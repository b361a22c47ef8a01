#include "battle/raid/debug/NetworkDebugObject.h"

#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"

namespace battle {

namespace {

// Singleton.
struct NetworkDebugObjectTemplate {
  engine::Entity Value;
};

}  // namespace

void RegisterNetworkDebugLayouts(engine::LayoutRegistry& layouts) {
  layouts.Component<NetworkDebugObject>("NetworkDebugObject")
      .Field("ViewIndex", &NetworkDebugObject::ViewIndex)
      .Field("Color", &NetworkDebugObject::Color)
      .Field("Scale", &NetworkDebugObject::Scale)
      .Field("Enabled", &NetworkDebugObject::Enabled);
}

void AddNetworkDebugObjectTemplate(engine::World& world) {
  const engine::Entity marker =
      world.Create(engine::IsTemplate(), engine::Position(), engine::Rotation(), NetworkDebugObject(),
                   engine::ReplicaSettings{.name = "NetworkDebugObject"});
  world.Net().GetReplicas().AddTemplate(marker);
  world.SetSingle(NetworkDebugObjectTemplate{marker});
}

engine::Entity FindNetworkDebugObjectTemplate(engine::World& world) {
  return world.Single<NetworkDebugObjectTemplate>()->Value;
}

}  // namespace battle
