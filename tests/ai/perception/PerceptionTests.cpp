/*
 * Covers how bots learn about their surroundings: sight, grenades, the door before them, the state
 * of characters, damage, and requests between bots. Most tests place entities in the world, run
 * one perception system through Run, and read the components or agent fields it filled; the last
 * two call signal handlers directly on pairs of agents. Time stands still unless a test sets the
 * tick, so several runs can happen within the same tick. Changes to physics bodies count only
 * after the physics world is built again.
 */
#include <cmath>

#include "ai/perception/AiCharacterInfoUpdateSystem.h"
#include "ai/perception/AiHandleDamageSystem.h"
#include "ai/perception/AiObjectSystems.h"
#include "ai/perception/AiSightHandleSystem.h"
#include "ai/perception/SignalHandlers.h"
#include "aitest/AgentFixture.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/projectiles/GhostProjectile.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/weapons/MeleeWeapons.h"
#include "battle/rules/world/InteractiveObject.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "net/world/PlayerComponents.h"

namespace ai {

using battle::CharacterBotOwner;
using battle::DamageEvent;
using engine::Vec3;

class PerceptionTest : public AgentTest {
 protected:
  PerceptionTest() {
    std::string text = kSettings;
    // Inserted before the last two characters, which close the base settings. The squad limit of 1
    // makes a single member a full squad.
    text.insert(text.size() - 2, R"(, "SquadSettings": {"AllowMembership": true, "MembersLimit": 1},
      "CalmStateSettings": {"VisionSettings": {"Distance": 50, "HorizontalAngle": 90, "VerticalAngle": 60,
        "AdsDistanceMultiplier": 2, "AdsAngleMultiplier": 1}})");
    EXPECT_TRUE(settings.Load(text));
    SetTick(100);
  }

  void SetTick(uint32_t tick) {
    net::GlobalGameTime time;
    time.Time.SetTickRate(30);
    // Must follow SetTickRate, as must the interval copied below.
    time.Time.Tick = tick;
    time.Time.TickDuration = time.Time.TickInterval;
    World().SetSingle(time);
  }
  template <class T>
  void Run() {
    T& system = World().GetOrCreate<T>();
    system.Inject(*aiScope);
    system.Update();
    // Systems may queue the adding and removing of components; playing the queue back here makes
    // those changes visible to the checks after Run.
    World().GetOrCreate<EndAiSimulationCommandBufferSystem>().Update();
  }
  Entity AddBody(Vec3 position, Vec3 size, uint32_t category) {
    const Entity entity = World().Create(engine::Position{position}, engine::Rotation(), engine::InPhysics());
    // The category is a bit mask: walls and doors use 1, persons use 2.
    World().Add(entity, engine::Collider::Box({.size = size}, {.belongsTo = category, .collidesWith = ~0u}));
    // Queries see the new body only after this.
    World().Physics().Build();
    return entity;
  }
  // A person 1.8 m tall.
  Entity AddPerson(Vec3 position) {
    // The box is centred on the position, which is at the feet, so a height of 3.6 reaches 1.8
    // above the ground. The eyes at 1.7 lie inside it.
    const Entity entity = AddBody(position, {0.5f, 3.6f, 0.5f}, 2);
    World().Add(entity,
                AICharacterInfo{.Position = position, .EyePosition = position + Vec3{0, 1.7f, 0}, .IsHuman = true});
    return entity;
  }
  // Adds a bot that looks ahead from the origin.
  AIAgent& AddWatcher() {
    AIAgent& agent = AddAgent(1);
    *World().Get<AICharacterInfo>(agent.CharacterEntity) = {.EyePosition = {0, 1.7f, 0}};
    // Links the controller to its character.
    World().Get<AIControllerComponent>(agent.Entity)->CharacterEntity = agent.CharacterEntity;
    return agent;
  }
};

TEST_F(PerceptionTest, WatchesTheNearestPersonUntilHeHides) {
  AIAgent& agent = AddWatcher();
  const SuspiciousEntityInfo& watched = agent.Blackboard.SuspiciousEntity;
  const Entity far = AddPerson({0, 0, 30});
  // Its direction is about 76 degrees off the view axis, while the horizontal angle of 90 reaches
  // 45 to either side.
  AddPerson({20, 0, 5});  // to the bot's side, out of its view
  Run<AiSightHandleSystem>();
  EXPECT_EQ(watched.Entity, far);
  ASSERT_TRUE(agent.EnemyInfo);
  EXPECT_EQ(agent.EnemyInfo->CharacterEntity, far);
  SetTick(101);
  Run<AiSightHandleSystem>();
  EXPECT_FLOAT_EQ(watched.Distance, 30);

  // Only about 22 degrees off axis and closer than the first person, so it could be watched, but
  // the current person has precedence while visible.
  const Entity near = AddPerson({4, 0, 10});
  Run<AiSightHandleSystem>();
  EXPECT_EQ(watched.Entity, far) << "the bot keeps watching the same person";
  // The wall spans x from -2 to 2 at z = 20, between the bot and the person at 30. The nearer one
  // at z = 10 stands before it and remains visible.
  const Entity wall = AddBody({0, 0, 20}, {4, 6, 1}, 1);
  Run<AiSightHandleSystem>();
  EXPECT_EQ(watched.Entity, near);
  // Losing sight of a person doesn't take him off the enemies list.
  EXPECT_EQ(agent.EnemiesList.Count(), 2u);

  World().Destroy(wall);
  // Without this the destroyed wall would still block the view.
  World().Physics().Build();
  World().Add(near, battle::IsDeadState());
  // One past the vision distance of 50. Just the position in the character info moves; the body
  // stays where it was.
  World().Get<AICharacterInfo>(far)->Position.z = 51;
  Run<AiSightHandleSystem>();
  EXPECT_FALSE(watched.Entity);
  // Aiming doubles the distance to 100, which brings 51 back into range.
  World().Get<AICharacterInfo>(agent.CharacterEntity)->ControlModeType = battle::ControlModeType::AimDownSight;
  Run<AiSightHandleSystem>();
  EXPECT_EQ(watched.Entity, far);
  World().Get<AICharacterInfo>(far)->IsHuman = false;
  Run<AiSightHandleSystem>();
  EXPECT_FALSE(watched.Entity) << "bots are friends and don't watch each other";
}

TEST_F(PerceptionTest, KnowsGrenadesNearIt) {
  AIAgent& agent = AddWatcher();
  // Equal limits leave the reaction time no spread: 1.01 s * 30 is 30.3 ticks, cut to 30.
  World().Add(agent.Entity,
              AIControllerSettings{.GrenadeReactionMinTimeout = 1.01f, .GrenadeReactionMaxTimeout = 1.01f});
  // 20 m is still near enough; the other grenade at 20.1 m is not.
  const Entity grenade = World().Create(battle::GhostProjectile(), engine::Position{{20, 0, 0}});
  const Entity away = World().Create(battle::GhostProjectile(), engine::Position{{20.1f, 0, 0}});
  const auto& known = *World().Get<AIKnownObjectsList>(agent.Entity);
  Run<AiObjectsDetectionSystem>();
  ASSERT_EQ(known.Count(), 1);
  EXPECT_EQ(known[0].Entity, grenade);
  EXPECT_EQ(known[0].ReactionDelayInTicks, 30);
  World().Destroy(grenade);
  World().Destroy(away);
  // A grenade that is gone is kept for one more tick. It was last updated at 100, so it survives
  // 101 and is dropped at 102.
  SetTick(101);
  Run<AiObjectsDetectionSystem>();
  EXPECT_EQ(known.Count(), 1);
  SetTick(102);
  Run<AiObjectsDetectionSystem>();
  EXPECT_EQ(known.Count(), 0);
}

TEST_F(PerceptionTest, FindsTheDoorRightBeforeIt) {
  AIAgent& agent = AddWatcher();
  auto& controller = *World().Get<AIControllerComponent>(agent.Entity);
  controller.EyePosition = {0, 1.7f, 0};
  controller.IsInitialized = true;
  // The door reaches from y = -2 to 2, so a level look from eye height 1.7 meets it.
  const Entity door = AddBody({0, 0, 3}, {1, 4, 0.1f}, 1);
  World().Add(door, battle::InteractiveObject());
  Run<AiLookingAtUpdateSystem>();
  EXPECT_EQ(controller.LookingAtInteractiveObject, door);
  // A quarter turn makes the bot look along x, past the door, and the earlier find has to be
  // cleared rather than kept.
  controller.Rotation = engine::Quat::Euler(0, 90, 0);
  Run<AiLookingAtUpdateSystem>();
  EXPECT_FALSE(controller.LookingAtInteractiveObject);
}

// --- Characters

TEST_F(PerceptionTest, BotKnowsTheStateOfCharacters) {
  const Entity rifle = World().Create(battle::Weapon(), battle::WeaponPredictedState{.AmmoInClip = 7},
                                      battle::WeaponInterpolatedState{.Action = battle::Weapon::Action::ReloadStart});
  const Entity knife = World().Create(battle::Weapon(), battle::MeleeWeaponCharacteristics());
  // Falling at 3 with a sideways speed of 0.05 doesn't count as moving. The pitch of 30 degrees is
  // there to show that Direction stays level.
  const Entity character =
      World().Create(net::PlayerId{5}, battle::CharacterBase(), battle::CharacterState(), battle::LocomotionInput(),
                     battle::LocomotionState{.CurrentVelocity = {0.05f, -3, 0}}, battle::LocomotionImpactState(),
                     engine::Position{{1, 2, 3}}, engine::Rotation{engine::Quat::Euler(30, 90, 0)},
                     battle::AimingState(), battle::WeaponLink{rifle});
  Run<AiCharacterInfoUpdateSystem>();
  const auto* info = World().Get<AICharacterInfo>(character);
  ASSERT_TRUE(info);
  EXPECT_EQ(info->PlayerId, 5);
  // The first run gives the character its info, and this one works on an info that already exists.
  Run<AiCharacterInfoUpdateSystem>();
  EXPECT_TRUE(info->IsHuman && info->IsInteracting && info->IsWeaponReloading && info->IsGroundSupport);
  EXPECT_FALSE(info->IsMoving || info->IsMeleeWeaponActive);
  EXPECT_EQ(info->WeaponAmmoInClip, 7);
  EXPECT_EQ(info->Position, (Vec3{1, 2, 3}));
  EXPECT_NEAR(info->Direction.x, 1, 1e-5);
  EXPECT_EQ(info->Direction.y, 0);

  // The knife has no ammo state, so the count of 7 from the rifle is left as it was. The owner
  // component added below is what makes the character a bot instead of a human.
  World().Get<battle::WeaponLink>(character)->Value = knife;
  World().Get<battle::CharacterState>(character)->Action = battle::CharacterBase::Action::ThrowAttack;
  World().Add(character, CharacterBotOwner());
  Run<AiCharacterInfoUpdateSystem>();
  EXPECT_TRUE(info->IsMeleeWeaponActive && info->IsThrowingGrenade);
  EXPECT_FALSE(info->IsHuman || info->IsInteracting || info->IsWeaponReloading);
  EXPECT_EQ(info->WeaponAmmoInClip, 7);

  // A value that the system doesn't handle has to end in one logged error instead of stopping the
  // update.
  World().Get<battle::CharacterState>(character)->Action = static_cast<battle::CharacterBase::Action>(12);
  Run<AiCharacterInfoUpdateSystem>();
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Character action 12 is not supported"), 1);
  // The info outlives the destroyed entity until the system runs again and removes it, so anyone
  // reading it in between can still find it.
  World().Destroy(character);
  EXPECT_TRUE(World().Has<AICharacterInfo>(character));
  Run<AiCharacterInfoUpdateSystem>();
  EXPECT_FALSE(World().Has<AICharacterInfo>(character));
}

TEST_F(PerceptionTest, DamageIsSummedUpForEachEnemy) {
  // These are the controllers that keep the hit lists. The characters below point to them through
  // CharacterBotOwner, and the person has no such link.
  const Entity bots[] = {World().Create(AIControllerComponent(), AIControllerSettings(), AIDamageHitList()),
                         World().Create(AIControllerComponent(), AIControllerSettings(), AIDamageHitList())};
  const Entity bot = World().Create(CharacterBotOwner{bots[0]}, AICharacterInfo());
  const Entity other = World().Create(CharacterBotOwner{bots[1]}, AICharacterInfo());
  const Entity person = World().Create(AICharacterInfo());
  const auto hit = [](Entity target, Entity assaulter, float damage, items::BodyPartStatus status) {
    return DamageEvent{.Target = target, .Assaulter = assaulter, .HitDamageApplied = damage, .StatusApplied = status};
  };
  using enum items::BodyPartStatus;
  // The two hits by the person merge into one entry. The hit without an assaulter and the one on
  // the person leave no entry for a bot.
  World().GetOrCreate<battle::DamageEventSystem>().GetDamageEvents() = {
      hit(bot, person, 3, Jammed), hit(bot, person, 4, Leaking), hit(bot, {}, 9, Normal), hit(person, bot, 1, Normal),
      hit(other, bot, 1, Normal)};
  Run<AiHandleDamageSystem>();
  const auto& hits = *World().Get<AIDamageHitList>(bots[0]);
  ASSERT_EQ(hits.Count(), 1);
  // 3 + 4; the 9 without an assaulter isn't added. The statuses are flags and are joined.
  EXPECT_EQ(hits[0].HitDamageApplied, 7);
  EXPECT_EQ(hits[0].StatusApplied, Jammed | Leaking);
  EXPECT_EQ(World().Get<AIControllerComponent>(bots[0])->HitsDetected, 1) << "hits by friends don't count";
  // A friend's hit is still listed, even though it isn't counted as detected.
  EXPECT_EQ(World().Get<AIDamageHitList>(bots[1])->Count(), 1);
}

// --- Other bots

TEST_F(PerceptionTest, ReplacesTheFarthestMemberOfAFullSquad) {
  AIAgent &leader = AddAgent(1), &far = AddAgent(2), &near = AddAgent(3), &farthest = AddAgent(4);
  navmesh.isInitialized = true;
  Update();
  far.Controller.Position = {5, 0, 0};
  near.Controller.Position = {2, 0, 0};
  farthest.Controller.Position = {9, 0, 0};
  const RequestForSquadMemberHandler handler;
  EXPECT_FALSE(handler.Handle(leader, leader));
  // Fills the only place. The bot at 9 is then refused for being farther than this one at 5, while
  // the one at 2 takes its place.
  EXPECT_TRUE(handler.Handle(leader, far));
  EXPECT_FALSE(handler.Handle(leader, farthest));
  EXPECT_TRUE(handler.Handle(leader, near));
  EXPECT_FALSE(far.IsSquadMember());
  EXPECT_EQ(near.Squad, leader.Squad);
  // Joining raises the anxiety to its maximum, and being replaced sets it back to 0.
  EXPECT_EQ(near.AnxietyInfoObsolete.PowerLevel(), near.AnxietyInfoObsolete.MaxPowerLevel());
  EXPECT_EQ(far.AnxietyInfoObsolete.PowerLevel(), 0);
}

TEST_F(PerceptionTest, BotLearnsOfEnemiesFromAnotherBot) {
  AIAgent &asking = AddAgent(1), &knowing = AddAgent(2);
  const RequestEnemyTargetSignalHandler handler;
  // The other bot has no enemy to tell of yet.
  EXPECT_FALSE(handler.Handle(asking, knowing));
  for (int i = 0; i < 2; ++i) {
    const Entity enemy = World().Create();
    knowing.EnemiesList[enemy] = std::make_shared<AIEnemyInfo>(enemy);
    // The second pass replaces the target, so the target to pass on is the last enemy added.
    knowing.SetEnemyTarget(knowing.EnemiesList[enemy]);
  }
  EXPECT_TRUE(handler.Handle(asking, knowing));
  EXPECT_EQ(asking.EnemiesList.Count(), 2u);
  ASSERT_TRUE(asking.EnemyInfo);
  EXPECT_EQ(asking.EnemyInfo->CharacterEntity, knowing.EnemyInfo->CharacterEntity);
  // The target is the same character but a separate info object, so what one bot learns later
  // doesn't alter the other's knowledge.
  EXPECT_NE(asking.EnemyInfo, knowing.EnemyInfo);
  EXPECT_FALSE(handler.Handle(asking, knowing)) << "the asking bot already has an enemy";
}

}  // namespace ai
