/*
 * Makes debug markers replicable. One function tells the replication layer which fields of a
 * marker to send, with the colour split into its four channels. Another builds an entity with
 * these components, gives it to the world's replicas and remembers it in a singleton, where the
 * lookup finds it for servers to instantiate.
 */
#include "battle/raid/debug/NetworkDebugObject.h"

#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"

namespace battle {

namespace {

// Singleton: the template that debug objects are made from.
struct NetworkDebugObjectTemplate {
  engine::Entity Value;
};

}  // namespace

void RegisterNetworkDebugLayouts(engine::LayoutRegistry& layouts) {
  layouts.Component<NetworkDebugObject>("NetworkDebugObject")
      .Field("ViewIndex", &NetworkDebugObject::ViewIndex)
      .Field("Color.r", &NetworkDebugObject::Color, &engine::Color::r)
      .Field("Color.g", &NetworkDebugObject::Color, &engine::Color::g)
      .Field("Color.b", &NetworkDebugObject::Color, &engine::Color::b)
      .Field("Color.a", &NetworkDebugObject::Color, &engine::Color::a)
      .Field("Scale", &NetworkDebugObject::Scale)
      .Field("Enabled", &NetworkDebugObject::Enabled)
      .SendTo(engine::Copies::Interpolated);
}

void AddNetworkDebugObjectTemplate(engine::World& world) {
  const engine::Entity marker =
      world.Create(engine::IsTemplate(), engine::Position(), engine::Rotation(), NetworkDebugObject(),
                   engine::ReplicaSettings{.name = "NetworkDebugObject"});
  world.Net().GetReplicas().AddTemplate(marker);
  world.SetSingle(NetworkDebugObjectTemplate{marker});
}

engine::Entity FindNetworkDebugObjectTemplate(engine::World& world) {
  // Reads the singleton without a check, so AddNetworkDebugObjectTemplate must have run on this
  // world before.
  return world.Single<NetworkDebugObjectTemplate>()->Value;
}

}  // namespace battle
