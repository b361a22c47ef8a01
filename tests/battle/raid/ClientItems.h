/*
 * Gives a test player's client a battle session of its own, working on that client's world and
 * operation channel. EnterWorld initializes the session with the repositories and constants of the
 * raid's session, and injects it with its services into the world's systems. Equip then rebuilds
 * the server's equipment from a transfer object and attaches it to the local player. EnterWorld
 * comes first, as it passes on the repository manager that Equip reads from the session.
 */
#pragma once

#include "battle/rules/control/SampleUserInputSystem.h"
#include "battle/rules/items/ClientItemHandlers.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/world/SceneObjectManager.h"
#include "battle/stage/camera/CameraManager.h"
#include "battletest/ProgramRepositories.h"
#include "battletest/RunningRaid.h"
#include "core/prefs/GamePreferences.h"
#include "engine/scope/ScopeBuilder.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "net/rpc/OperationChannel.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/world/InjectionExtensions.h"

namespace battle {

// The raid's items, as the client of a player knows them.
struct ClientItems {
  ClientItems(Player& player, const ProgramRepositories& repositories, core::EventManager& events)
      : events(events),
        session(false, player.client.GetWorld(), *repositories.GetRepository<items::IItemTemplatesRepository>(),
                player.channel.Processor(), events, net::RpcConnectionId::Empty()),
        operationProcessor(player.channel.Processor()),
        handlers(session, *repositories.GetRepository<items::IEquipmentSettingsRepository>(), events,
                 player.channel.Processor()) {
    // The client acts for the first of the player's ids, and at() throws if there is none.
    session.SetLocalPlayerId(player.playerIds.at(0));
  }

  // The world isn't owned here, so its access point is cleared before the session it points to
  // goes. The session also has to let go of the equipment first, because that member is destroyed
  // before the session.
  ~ClientItems() {
    session.EntityManager().SetSingle(BattleSessionAccessPoint());
    if (equipment) session.RemovePlayerEquipment(session.GetLocalPlayerId());
  }

  // Gives the items to the systems of the client's world.
  void EnterWorld(engine::Scope& parent) {
    engine::World& world = session.EntityManager();
    // The manager has to exist before InitializeFrom, which takes a reference to it.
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
    world.GetOrCreate<SampleUserInputSystem>().SetEnabled(false);  // the test has no input devices
    net::InjectInWorld(*scope, world);
  }

  // Equips the player as when the server lets a client in: the same items, but attributes of the client's own.
  void Equip(const items::Equipment& onServer) {
    // The copy is made with this session's own items manager, so client and server share no item
    // objects.
    equipment = items::EquipmentFactory::CreateEquipment(
        session.ItemsManager(),
        *session.GetLoadableRepositoryManager().GetRepository<items::IEquipmentSettingsRepository>(),
        items::EquipmentFactory::CreateDtoFrom(onServer));
    const int32_t playerId = session.GetLocalPlayerId();
    // The session gets a plain pointer, while the equipment stays owned by this struct.
    session.SetPlayerItemProvider(playerId, std::make_unique<items::SessionItemStatusForAccount>(false),
                                  equipment.get());
    auto attributes = std::make_unique<CharacterAttributesDataProvider>(session, playerId);
    attributes->InitializeAttributeHostWithGlobals();
    session.EnsurePlayerExist(playerId).Attributes = std::move(attributes);
  }

  core::EventManager& events;
  BattleSession session;
  std::unique_ptr<items::Equipment> equipment;
  core::OperationProcessor& operationProcessor;
  core::GamePreferences preferences;
  std::optional<SceneObjectManager> sceneObjects;
  // Declared after the preferences and the session it refers to, so it is destroyed before them.
  std::unique_ptr<engine::Scope> scope;
  ClientItemHandlers handlers;
};

}  // namespace battle
