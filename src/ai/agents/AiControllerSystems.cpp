/*
 * Connects the controller of a bot with its character, in both directions. One system gives a new
 * controller its inputs and button list once the character has a position. The next copies the
 * character's state into the controller and the weapon state, and applies the bot's damage
 * overrides when the weapon changes. The last turns the wishes in AIControllerInputs into the same
 * UserCommands that the character's command ring holds, limiting turns and speed on the way. The
 * inputs component links them: its absence selects a bot for setup, and its presence is required
 * for commands.
 */
#include "ai/agents/AiControllerSystems.h"

#include <cmath>
#include <numbers>

#include "ai/agents/AIUtils.h"
#include "battle/rules/character/AimingState.h"
#include "core/config/ConfigVar.h"
#include "core/values/MathUtils.h"
#include "engine/base/DetMath.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/replication/Connection.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace ai {

using battle::Buttons;
using battle::UserCommands;
using engine::Entity;
using engine::Quat;
using engine::Vec3;

namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kRadians = kPi / 180;
constexpr float kFireBlockedDuration = 1;

struct Turn {
  Vec3 Direction;
  float DeltaAngle = 0;  // from the current direction to the wanted one, in radians
};

// Turns the bot's direction towards the desired one, horizontally and by no more than rotationSpeed, in radians.
Turn ResolveDirection(const Quat& currentRotation, Vec3 desiredDirection, float rotationSpeed) {
  // Height is dropped before normalising, so a target above or below the bot doesn't change the
  // horizontal angle.
  const auto level = [](Vec3 v) { return engine::Normalize(Vec3{v.x, 0, v.z}); };
  const Vec3 wanted = level(desiredDirection);
  const Vec3 facing = level(engine::ForwardOf(currentRotation));
  const float cosine = engine::Dot(facing, wanted);
  // Rounding can take the dot product of two unit vectors slightly past 1, where the arc cosine
  // would be NaN, hence the clamp.
  const float angle = std::isnan(cosine) ? 0 : engine::det::Acos(core::MathUtils::Clamp(cosine, -1.0f, 1.0f));
  // The rest of the turn fits into this tick, so the wanted direction is returned exactly and the
  // bot doesn't swing past it.
  if (angle < rotationSpeed) return {wanted, angle};
  Vec3 axis = engine::Normalize(engine::Cross(facing, wanted));
  if (axis == Vec3() && wanted != Vec3()) axis = Vec3::Up();  // for a turn by 180 degrees, any side will do
  // FromAxis takes degrees, hence the division: 0.157 radians become 9 degrees. The returned angle
  // is the whole one before this step, not what remains after it.
  return {engine::ForwardOf(Quat::FromAxis(axis, rotationSpeed / kRadians) * currentRotation), angle};
}

struct Move {
  float SpeedModifier = 0;
  bool CanSprint = false;
};

// Sets the velocity in the character's local space, relative to its rotation before this tick's
// turn. Without strafing, the path swings from the facing direction towards MoveDirection by a
// limited step; with strafing, it takes MoveDirection at once but with a lower top speed sideways
// and backwards. No movement gives a speed of 0 and no sprint.
Move UpdateMoveInput(const AIControllerComponent& controller, const AIControllerInputs& inputs, float tickInterval,
                     UserCommands& commands) {
  if (!inputs.DoMove) return {};
  const Quat toLocal = engine::Inverse(controller.Rotation);
  if (inputs.DoSprint || !inputs.DoStrafe) {
    const float step = tickInterval * kPi * inputs.ChangeDirectionSpeedMultiplier;
    const Turn turn = ResolveDirection(controller.Rotation, inputs.MoveDirection, step);
    // The bot stands still until its facing is within 45 degrees of the way: at 60 degrees the
    // speed is 0, at 30 degrees it is the full modifier.
    const float speedModifier = turn.DeltaAngle < kPi / 4 ? inputs.MoveSpeedModifier : 0;
    commands.Velocity = engine::Rotate(toLocal, turn.Direction) * speedModifier;
    // Sprinting has to wait until two steps would complete the turn. With steps of 9 degrees, that
    // is below 18 degrees.
    return {speedModifier, turn.DeltaAngle < 2 * step};
  }

  const Vec3 way = engine::Rotate(toLocal, inputs.MoveDirection);
  const float forwardness = engine::Normalize(way).z;
  float speedModifier = inputs.MoveSpeedModifier;
  // forwardness is the cosine of the angle from straight ahead, so a smaller value means a larger
  // angle. With thresholds of 60 and 120 degrees the limits are 0.5 and -0.5: a step straight to
  // the side (0) gets the side limit, a step straight back (-1) the back limit.
  if (forwardness < engine::det::Cos(inputs.SideWalkAngleThreshold * kRadians)) {
    const bool isBackwards = forwardness < engine::det::Cos(inputs.BackWalkAngleThreshold * kRadians);
    const float maxSpeed = isBackwards ? inputs.BackWalkMaxInputSpeed : inputs.SideWalkMaxInputSpeed;
    // Divided, as the character's pose slows it down once more.
    speedModifier = engine::MinFirst(speedModifier, maxSpeed) / controller.GetSpeedModifierFromControlMode();
  }
  // way keeps the length of MoveDirection, so a vector shorter than 1 slows the bot here, unlike
  // in the branch above, which uses a unit direction.
  commands.Velocity = way * speedModifier;
  return {speedModifier, false};
}

// Presses the buttons. The first one that needs an action index sets it; returns whether there is such a button.
bool UpdateActionInput(const AIControllerButtonsList& buttons, UserCommands& commands) {
  bool hasAction = false;
  for (const AIControllerButton& button : buttons) {
    commands.Buttons.SetPressed(button.Key, true);
    const bool isAction =
        button.Key == Buttons::Action || button.Key == Buttons::FastRepair || button.Key == Buttons::SelectEquipSlot;
    // Later action buttons are still pressed, but the command has room for one index. Action with
    // index 2 followed by SelectEquipSlot with index 1 presses both and keeps 2.
    if (!isAction || hasAction) continue;
    hasAction = true;
    commands.ActionIndex = button.ActionIndex;
  }
  return hasAction;
}

}  // namespace

// --- AiInputInitializationSystem

void AiInputInitializationSystem::Describe(engine::TypeBuilder<AiInputInitializationSystem>& t) {
  t.Base<engine::System>();
}
void AiInputInitializationSystem::Place(engine::SystemPlace& p) {
  p.In("AiDataCollectingSystemGroup").On(engine::WorldKind::Server);
}

void AiInputInitializationSystem::OnCreate() {
  // Adding the inputs takes the bot out of this query, so the setup happens once for each bot.
  _bots = NewQuery().All<engine::CommandTarget, AIControllerComponent, AIWeaponState>().None<AIControllerInputs>();
}

void AiInputInitializationSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_bots, [&](Entity entity) {
    const Entity character = world.Get<engine::CommandTarget>(entity)->entity;
    // Without a position there is no direction to start from. The bot stays in the query and gets
    // another try in the next tick.
    if (!world.Has<engine::Position>(character)) return;
    auto& controller = *world.Get<AIControllerComponent>(entity);
    auto& weapon = *world.Get<AIWeaponState>(entity);
    controller.IsInteracting = controller.IsDisarmed = controller.IsWeaponChanging = false;
    weapon.IsReloading = weapon.IsMeleeWeaponActive = false;
    AIControllerInputs inputs;
    // MakeCommand turns the bot towards LookDirection, so starting with the present direction
    // keeps it from turning before its agent has decided anything.
    inputs.LookDirection = engine::ForwardOf(engine::PoseOf(world, character).rotation);
    Commands().Add(entity, inputs);
    Commands().Add(entity, AIControllerButtonsList());
  });
}

// --- AiControllerStateUpdateSystem

void AiControllerStateUpdateSystem::Describe(engine::TypeBuilder<AiControllerStateUpdateSystem>& t) {
  t.Base<engine::System>();
}
void AiControllerStateUpdateSystem::Place(engine::SystemPlace& p) {
  // The setup system clears flags such as IsInteracting directly in the components. Running after
  // it lets the copied values win; in the reverse order they would be wiped.
  p.In("AiDataCollectingSystemGroup").After("AiCharacterInfoUpdateSystem").After("AiInputInitializationSystem");
  p.On(engine::WorldKind::Server).Requires<net::GlobalGameTime>();
}

void AiControllerStateUpdateSystem::OnCreate() {
  _bots = NewQuery().All<AIControllerSettings, engine::CommandTarget, AIControllerComponent, AIWeaponState>();
}

void AiControllerStateUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime time = world.Single<net::GlobalGameTime>()->Time;
  Each(_bots, [&](Entity entity) {
    const Entity character = world.Get<engine::CommandTarget>(entity)->entity;
    const auto* info = world.Get<AICharacterInfo>(character);
    const auto* settings = world.Get<battle::CharacterSettings>(character);
    // AICharacterInfo stays on destroyed characters, so finding it doesn't prove that the
    // character still exists. If anything is missing, the controller keeps its previous values,
    // and IsInitialized stays false until a first full copy.
    if (!info || !settings || !world.Has<battle::CharacterState>(character)) return;

    auto& controller = *world.Get<AIControllerComponent>(entity);
    controller.IsInteracting = info->IsInteracting;
    controller.IsDisarmed = info->IsDisarmed;
    controller.IsGroundSupport = info->IsGroundSupport;
    controller.ActiveEquipmentId = info->ActiveEquipmentId;
    controller.EyePosition = info->EyePosition;
    controller.IsWeaponChanging = info->IsWeaponChanging;
    controller.BarrelPoint = info->BarrelPoint;
    controller.Pose = info->Pose;
    controller.ControlModeType = info->ControlModeType;
    // GetSpeedModifierFromControlMode reads these settings, so they must change together with the
    // pose and the control mode.
    controller.PoseSettings = settings->GetPoseSettings(info->Pose);

    UpdateWeaponState(*world.Get<AIWeaponState>(entity), *world.Get<AIControllerSettings>(entity), *info);

    controller.Rotation = info->Rotation;
    controller.Position = info->Position;
    controller.InputVelocity = info->InputVelocity;
    controller.CharacterEntity = character;
    controller.IsDead = world.Has<battle::IsDeadState>(character);
    controller.IsInitialized = true;
    if (info->IsFireBlocked) controller.LastFireBlockedTick = time.Tick;
    // Holds the flag for a second after the last blocked tick, so that it doesn't flicker. At 20
    // ticks per second, a block in tick 100 still counts in tick 110 but no longer in tick 130.
    controller.IsFireBlocked = time.DurationSinceTick(controller.LastFireBlockedTick) < kFireBlockedDuration;
  });
}

void AiControllerStateUpdateSystem::UpdateWeaponState(AIWeaponState& aiWeapon, const AIControllerSettings& settings,
                                                      const AICharacterInfo& info) const {
  aiWeapon.IsReloading = info.IsWeaponReloading;
  aiWeapon.MagazineCapacity = info.WeaponMagazineCapacity;
  aiWeapon.AmmoInClip = info.WeaponAmmoInClip;
  aiWeapon.IsMeleeWeaponActive = info.IsMeleeWeaponActive;

  const Entity weapon = info.WeaponEntityCached;
  // The override is applied once per switch, not in every tick. In the tick of the switch only the
  // item is read; the data of the last shot follow from the next tick on.
  if (weapon != aiWeapon.WeaponEntity) {
    aiWeapon.WeaponEntity = weapon;
    const auto* item = GetWorld().Get<battle::UsableItem>(weapon);
    if (!item) return;
    aiWeapon.ItemId = item->ItemId;
    OverrideWeapon(weapon, settings);
  } else if (const auto* state = GetWorld().Get<battle::WeaponInterpolatedState>(weapon)) {
    aiWeapon.LastFireTick = state->FireTick;
    aiWeapon.LastFireCartridgeTemplateId =
        aiWeapon.IsMeleeWeaponActive ? core::UniqueId::Empty : state->FireCartridgeTemplateId;
  }
}

void AiControllerStateUpdateSystem::OverrideWeapon(Entity weapon, const AIControllerSettings& settings) const {
  auto* characteristics = GetWorld().Get<battle::WeaponCharacteristicsOverride>(weapon);
  if (!characteristics) return;
  // For melee weapons only the four damage fields change and the magazine flag stays as it is. For
  // firearms the whole component is replaced, so a field that isn't listed there falls back to its
  // default.
  if (GetWorld().Has<battle::MeleeWeaponTag>(weapon)) {
    characteristics->OverrideDamageData = settings.OverrideMeleeDamageData;
    characteristics->OverrideDamageEffect = settings.OverrideMeleeDamageEffect;
    characteristics->DamageData = settings.MeleeDamageData;
    characteristics->DamageEffectData = settings.MeleeDamageEffectData;
    return;
  }
  *characteristics = {.IsInfiniteMagazineEnabled = settings.EnableInfiniteMagazine,
                      .OverrideDamageData = settings.OverrideFirearmDamageData,
                      .OverrideDamageEffect = settings.OverrideFirearmDamageEffect,
                      .DamageData = settings.FirearmDamageData,
                      .DamageEffectData = settings.FirearmDamageEffectData};
}

// --- AiInputUpdateSystem

void AiInputUpdateSystem::Describe(engine::TypeBuilder<AiInputUpdateSystem>& t) {
  t.Base<engine::System>();
}
void AiInputUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AiEndSimulationSystemGroup").On(engine::WorldKind::Server).Requires<net::GlobalGameTime>();
}

void AiInputUpdateSystem::OnCreate() {
  _bots = NewQuery().All<AIControllerInputs, engine::CommandTarget, AIControllerButtonsList, AIControllerComponent>();
}

void AiInputUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime time = world.Single<net::GlobalGameTime>()->Time;
  Each(_bots, [&](Entity entity) {
    const Entity character = world.Get<engine::CommandTarget>(entity)->entity;
    auto* commands = world.Get<engine::CommandRing<UserCommands>>(character);
    auto* aiming = world.Get<battle::AimingState>(character);
    if (!commands || !aiming) return;
    const auto& inputs = *world.Get<AIControllerInputs>(entity);
    aiming->ProjectileTargetPoint = inputs.ProjectileTargetPoint;
    // Commands are filed under the interpolation tick, and LastMovingTick is counted in it too,
    // whereas LastFireBlockedTick uses time.Tick. Don't compare the two directly.
    commands->Put(
        time.InterpolationTick,
        MakeCommand(*world.Get<AIControllerComponent>(entity), inputs, *world.Get<AIControllerButtonsList>(entity),
                    time.InterpolationTick, time.TickInterval, AIUtils::PermanentSprintEnabled->BoolValue()));
  });
}

// Starts from an empty command, so a button is pressed only if this tick's inputs ask for it.
// Besides building the command, it records the last movement in the controller.
UserCommands AiInputUpdateSystem::MakeCommand(AIControllerComponent& controller, const AIControllerInputs& inputs,
                                              const AIControllerButtonsList& buttons, uint32_t tick, float tickInterval,
                                              bool isPermanentSprint) {
  UserCommands commands;
  // The largest turn in this tick, in radians. A multiplier of 1 is half a turn per second: with
  // ticks of 0.05 seconds the step is 0.157, or 9 degrees.
  const float step = tickInterval * kPi * inputs.TurnAroundSpeedMultiplier;
  // A sprinting bot faces the way it runs, and its look direction has to wait.
  const Vec3 wanted = inputs.DoSprint ? inputs.MoveDirection : inputs.LookDirection;
  const Turn turn = ResolveDirection(controller.Rotation, wanted, step);
  commands.LookYaw = core::RotationUtils::ClampTo360(AIUtils::GetYaw(turn.Direction));
  // Taken from the inputs, as turn.Direction is level and has lost the height. Pitch therefore
  // isn't limited by the step, and it follows LookDirection even in a sprint.
  commands.LookPitch = AIUtils::GetPitch(inputs.LookDirection);

  const Move move = UpdateMoveInput(controller, inputs, tickInterval, commands);
  controller.LastMovingSpeedModifier = move.SpeedModifier;
  // Depends on the wish to move, so it also counts ticks in which the bot only turns and its speed
  // is 0.
  if (inputs.DoMove) controller.LastMovingTick = tick;

  // UpdateActionInput must stay on the left: it presses the buttons, and with the operands swapped
  // they would be lost whenever the bot can't sprint. A button with an action index also rules out
  // sprinting in the same command.
  if (UpdateActionInput(buttons, commands) || !move.CanSprint) return commands;
  if (move.SpeedModifier > 0 && (inputs.DoSprint || isPermanentSprint) && !controller.IsAimDownSight()) {
    // Sprinting uses the full input length: a velocity of length 0.6 becomes 1, while
    // LastMovingSpeedModifier keeps 0.6. The check for a positive speed above keeps a zero vector
    // from getting here.
    commands.Velocity = engine::Normalize(commands.Velocity);
    commands.Buttons.SetPressed(Buttons::Sprint, true);
  }
  if (inputs.DoJump) commands.Buttons.SetPressed(Buttons::Jump, true);
  return commands;
}

}  // namespace ai
