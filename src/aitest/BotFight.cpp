/*
 * Sets up fights between characters on flat ground, with bots that follow the packaged behaviour
 * data. The constructor loads that data after the base fixture's short texts, adds ground, senses
 * and navigation to the world, and connects a client. AddBot and AddTarget then put characters in;
 * both call Run inside, so time passes during the setup. Run moves the fight on, and PositionOf
 * and HealthOf read the outcome.
 */
#include "aitest/BotFight.h"

#include "ai/navigation/MapAuthoring.h"
#include "ai/navigation/NavigationServices.h"
#include "ai/navigation/NavmeshManager.h"
#include "ai/navigation/NavmeshQuerySystemBase.h"
#include "ai/perception/AiCharacterInfoUpdateSystem.h"
#include "ai/perception/AiSightHandleSystem.h"
#include "aitest/FlatGround.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/items/ItemServices.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/world/SpawnPoints.h"
#include "engine/entity/Transforms.h"
#include "engine/files/Files.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/TestFrames.h"
#include "net/rpc/OperationChannel.h"
#include "net/world/InjectionExtensions.h"

namespace ai {

using engine::Vec3;

template <class Repository>
void BotFight::LoadOwn(Repository& repository) {
  const std::string file = "Repositories/" + std::string(repository.FilePath());
  Load(repository, engine::ReadText(engine::PackagedFolder(), file).value());
}

BotFight::BotFight() {
  LoadOwn(scripts);
  LoadOwn(settings);
  LoadOwn(sounds);
  LoadOwn(weapons);

  World().SetSingle(battle::BattleSessionAccessPoint{&*session});
  World().SetSingle(engine::LagCompensation{.server = 8});
  World().SetSingle(MapNavMesh{FlatGround()});
  // The box is 1 high with its centre at -0.5, so its top lies at height 0; it reaches from -40 to
  // 40 in x and z.
  World().Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {80, 1, 80}}, {.belongsTo = 1}));
  engine::SystemGroup& senses = AddSystems();
  Put<AiCharacterInfoUpdateSystem>(senses);
  Put<AiSightHandleSystem>(senses);
  Put<NavmeshQuerySystemBase>(senses);
  engine::ScopeBuilder builder(aiScope.get());
  builder.Instance(World());
  builder.Instance(channel->Processor());
  battle::AddRaidItemServices(builder);
  AddNavigation(builder);
  services = builder.Build();
  services->Get<NavmeshManager>().Initialize();
  navmesh.isInitialized = true;
  bench->AddClient();  // nothing moves before there is one
  // A second injection, since the senses were added after the one in AddSystems, when the services
  // scope didn't exist yet.
  net::InjectInWorld(*services, World());
}

// The access point holds a plain pointer to the session, which belongs to a base class, so the
// world has to drop it before the base destructors run.
BotFight::~BotFight() {
  World().SetSingle(battle::BattleSessionAccessPoint());
}

// A count of 60 is one second. It must not be negative, because the loop stops only at zero.
void BotFight::Run(int count) {
  while (count--) {
    frames.Host().Step(1 / 60.0);  // scripts wait by its clock
    bench->Frame();
    events.ProcessEvents(1 / 60.0f);
  }
}

Entity BotFight::AddCharacter(int32_t playerId, Vec3 position, Entity bot, const std::vector<Part>& parts) {
  World().Create(battle::CharacterSpawnRequest{.ConnectionEntity = bot,
                                               .TemplateId = session->GetCharacterPlatformId(playerId),
                                               .PlayerId = playerId,
                                               .Position = position,
                                               .UnderAiControl = static_cast<bool>(bot),
                                               .AiOwner = bot});
  // Gives the world 0.1 s to serve the request; the lookup below needs the character to exist.
  Run(6);
  const Entity character = session->GetPlayerEntity(playerId);
  for (const Part& part : parts) {
    // A part from 1.4 to 1.8 becomes a box centred at 1.6 and 0.4 high.
    const engine::BoxGeometry box{.center = {0, (part.bottom + part.top) / 2, 0},
                                  .size = {1, part.top - part.bottom, 1}};
    const Entity body = battle::AddHitCollider(World(), character, engine::Collider::Box(box, battle::kHitBoxes));
    World().Add(body, battle::BodyPartLink{.Id = part.id});
  }
  return character;
}

Entity BotFight::AddTarget(int32_t playerId, Vec3 position, const std::vector<Part>& parts) {
  AddPlayer(playerId);
  const Entity character = AddCharacter(playerId, position, {}, parts);
  for (battle::BodyPart& part : *World().Get<battle::BodyPartsList>(character))
    part.State.Health = part.State.MaxHealth = 1e6f;
  return character;
}

AIAgent& BotFight::AddBot(int32_t playerId, AIAgentSpawnRequest request, Vec3 position) {
  AddPlayer(playerId);
  request.PlayerId = playerId;
  if (request.AiSettingsId.IsEmpty()) request.AiSettingsId = settings.GetAllData()[0]->Id;
  const Entity bot = World().Create(
      AIControllerComponent{.PlayerId = playerId, .SpawnLookDirection = Vec3::Forward(), .DefaultIdleState = idleState},
      AIWeaponState(), engine::CommandTarget(), request);
  // The bot gets its frames to spawn before its character is requested. With the wait in
  // AddCharacter, AddBot takes 12 frames, or 0.2 s.
  Run(6);
  AddCharacter(playerId, position, bot);
  return *Manager().TryGetAiAgent(playerId);
}

Vec3 BotFight::PositionOf(Entity character) {
  return World().Get<engine::Position>(character)->value;
}

// The parts of a target hold about a million each, where floats are 0.0625 apart; a sum over
// several is coarser still, with steps of 0.5 for seven parts.
float BotFight::HealthOf(Entity character) {
  float sum = 0;
  for (const battle::BodyPart& part : *World().Get<battle::BodyPartsList>(character)) sum += part.State.Health;
  return sum;
}

}  // namespace ai
