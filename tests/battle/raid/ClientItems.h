#pragma once

#include "battle/rules/input/SampleUserInputSystem.h"
#include "battle/rules/items/ClientItemHandlers.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/SceneObjectManager.h"
#include "battle/stage/camera/CameraManager.h"
#include "battletest/ProgramRepositories.h"
#include "battletest/RunningRaid.h"
#include "core/prefs/GamePreferences.h"
#include "engine/scope/ScopeBuilder.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "net/rpc/OperationChannel.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/world/InjectionExtensions.h"

namespace battle {

// What the client of a player knows of the raid's items.
struct ClientItems {
  ClientItems(Player& player, const ProgramRepositories& repositories, core::EventManager& events)
      : events(events),
        session(false, player.client.GetWorld(), *repositories.GetRepository<items::IItemTemplatesRepository>(),
                player.channel.Processor(), events, net::RpcConnectionId::Empty()),
        operationProcessor(player.channel.Processor()),
        handlers(session, *repositories.GetRepository<items::IEquipmentSettingsRepository>(), events,
                 player.channel.Processor()) {
    session.SetLocalPlayerId(player.playerIds.at(0));
  }

  ~ClientItems() { session.EntityManager().SetSingle(BattleSessionAccessPoint()); }

  // Has the systems of the client's world work with what it knows.
  void EnterWorld(engine::Scope& parent) {
    engine::World& world = session.EntityManager();
    sceneObjects.emplace(session);
    session.InitializeFrom(parent.Get<BattleSession>().GetLoadableRepositoryManager(),
                           parent.Get<BattleSession>().GameplayConstantsData(), *sceneObjects, nullptr);
    world.SetSingle(BattleSessionAccessPoint{&session});
    engine::ScopeBuilder builder(&parent);
    builder.Instance(events);
    builder.Instance(session);
    builder.Instance(operationProcessor);
    builder.Instance(preferences);
    builder.Single<NullCameraManager>().As<ICameraManager>();
    scope = builder.Build();
    world.GetOrCreate<SampleUserInputSystem>().SetEnabled(false);  // nobody plays
    net::InjectInWorld(*scope, world);
  }

  core::EventManager& events;
  BattleSession session;
  core::OperationProcessor& operationProcessor;
  core::GamePreferences preferences;
  std::optional<SceneObjectManager> sceneObjects;
  std::unique_ptr<engine::Scope> scope;
  ClientItemHandlers handlers;
};

}  // namespace battle
