/*
 * Copies the battle state of each character into an AICharacterInfo component, which the bots'
 * perception reads instead of the battle components. Each update refreshes the known characters,
 * lists body parts where that is still to be done, strips the data from entities that are no
 * longer characters and gives it to new ones. Components are added and removed through the command
 * buffer, while the values themselves are written in place. The component sets of the four queries
 * decide which step an entity goes through.
 */
#include "ai/perception/AiCharacterInfoUpdateSystem.h"

#include <cmath>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/weapons/MeleeWeapons.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"

namespace ai {

using battle::CharacterState;
using battle::Weapon;
using engine::Entity;
using engine::Vec3;

namespace {

const engine::Logger kLog = engine::Logger::Get("AiCharacterInfoUpdateSystem");

constexpr float kMinMovingSpeed = 0.05f;

// Clears all four flags first, so at most one is set afterwards. An action missing from the switch
// is logged and leaves them all false.
void SetAction(AICharacterInfo& info, battle::CharacterBase::Action action) {
  using enum battle::CharacterBase::Action;
  info.IsStunned = info.IsThrowingGrenade = info.IsInteracting = info.IsWeaponChanging = false;
  switch (action) {
    // IsInteracting is therefore also true for a character that does nothing, and does not prove
    // that an interaction is running.
    case None:  // ready to interact
    case PerformingInteraction:
    case BeforeContinuousOperation:
    case PerformingContinuousOperation:
    case AfterContinuousOperation:
      info.IsInteracting = true;
      return;
    case RemoveEquipment:
    case TakeEquipment:
      info.IsWeaponChanging = true;
      return;
    case ThrowTake:
    case ThrowAttack:
    case ThrowEndAttack:
      info.IsThrowingGrenade = true;
      return;
    case StunPerforming:
      info.IsStunned = true;
      return;
    // Climbing sets no flag, but it needs its own case to stay out of the error log.
    case ClimbLadder:
      return;
  }
  kLog.Error("Character action {0} is not supported", static_cast<int32_t>(action));
}

// An action missing from the switch is logged and counts as not reloading.
bool IsWeaponReloading(Weapon::Action action) {
  using enum Weapon::Action;
  switch (action) {
    case Idle:
    case Attack:
    case ChangeFireMode:
    case Charge:
    case WaitForTriggerRelease:
    case AttackCooldown:
      return false;
    case Reload:
    case WaitForAnotherCartridge:
    case WaitForAnotherCartridgeWithAmmoCharged:
    case ReloadStart:
    case ReloadEnd:
    case ReloadWithAmmoChargedStart:
    case ReloadWithAmmoCharged:
    case ReloadWithAmmoChargedEnd:
    case ReloadMagazineWithSingleCartridge:
      return true;
  }
  kLog.Error("Weapon action {0} is not supported", static_cast<int32_t>(action));
  return false;
}

}  // namespace

void AiCharacterInfoUpdateSystem::Describe(engine::TypeBuilder<AiCharacterInfoUpdateSystem>& t) {
  t.Base<engine::System>();
}
void AiCharacterInfoUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AiDataCollectingSystemGroup").After("AiInputInitializationSystem").On(engine::WorldKind::Server);
}

void AiCharacterInfoUpdateSystem::OnCreate() {
  // UpdateInfos dereferences these components without a null check, so one that it reads must not
  // be dropped from this list.
  _known = NewQuery()
               .All<AICharacterInfo, CharacterState, battle::LocomotionInput, battle::LocomotionState,
                    battle::LocomotionImpactState, engine::Position, engine::Rotation, battle::AimingState,
                    battle::WeaponLink>();
  _withoutBodyParts = NewQuery()
                          .All<engine::LinkedEntities, AICharacterInfo, AIBodyPartsTargetInfo>()
                          .None<AIBodyPartsTargetInfoHandledTag>();
  // The character itself is gone, but the data added by Initialize is still there.
  _gone = NewQuery().All<AICharacterInfo>().None<battle::CharacterBase>();
  _new = NewQuery().All<net::PlayerId, battle::CharacterBase>().None<AICharacterInfo>();
}

void AiCharacterInfoUpdateSystem::OnUpdate() {
  // Comes first and sees only characters whose data was added by an earlier playback of the
  // command buffer.
  UpdateInfos();
  InitializeBodyPartsInfo();
  Release();
  Initialize();
}

void AiCharacterInfoUpdateSystem::UpdateInfos() {
  const engine::World& world = GetWorld();
  Each(_known, [&](Entity character) {
    const auto& state = *world.Get<CharacterState>(character);
    const auto& locomotion = *world.Get<battle::LocomotionState>(character);
    const auto& aiming = *world.Get<battle::AimingState>(character);
    auto& info = *GetWorld().Get<AICharacterInfo>(character);
    info.IsHuman = !world.Has<battle::CharacterBotOwner>(character);
    info.IsDead = world.Has<battle::IsDeadState>(character);

    info.Pose = locomotion.Pose;
    info.LocomotionMode = locomotion.Mode;
    info.ControlModeType = state.ControlModeType;
    info.IsFireBlocked = state.FireBlocked;
    const Vec3 velocity = locomotion.CurrentVelocity;
    // Only horizontal speed counts, so a character falling straight down is not moving. A velocity
    // of (0.06, 3, 0.08) gives 0.1, which is above the limit.
    info.IsMoving = std::sqrt(velocity.x * velocity.x + velocity.z * velocity.z) > kMinMovingSpeed;
    info.IsDisarmed = state.ActiveEquipmentId.IsEmpty();
    info.IsGroundSupport = locomotion.Phase == battle::LocomotionPhase::OnGround;
    info.IsKnockingBack = world.Get<battle::LocomotionImpactState>(character)->IsAffecting;

    info.Rotation = world.Get<engine::Rotation>(character)->value;
    info.Position = world.Get<engine::Position>(character)->value;
    const Vec3 forward = engine::ForwardOf(info.Rotation);
    // The height is dropped before normalizing, so a tilted character still gets a heading of
    // length 1: a forward of (0.6, 0.8, 0) becomes (1, 0, 0).
    info.Direction = engine::Normalize(Vec3{forward.x, 0, forward.z});
    info.InputVelocity = world.Get<battle::LocomotionInput>(character)->InputVelocity;
    info.ActiveEquipmentId = state.ActiveEquipmentId;
    // The look comes from the aiming angles without roll, and can differ from the body rotation
    // stored above.
    info.LookRotation = engine::Quat::Euler(aiming.ViewPitch, aiming.ViewYaw, 0);
    info.EyePosition = aiming.EyePosition;
    info.BarrelPoint = aiming.BarrelPoint;
    info.ProjectileSpawnPoint = aiming.ProjectileSpawnPoint;

    SetAction(info, state.Action);
    UpdateWeapon(info, world.Get<battle::WeaponLink>(character)->Value);
  });
}

// Updates what is known of the weapon in hand. The values of the last firearm are kept while another weapon or none is
// in hand.
void AiCharacterInfoUpdateSystem::UpdateWeapon(AICharacterInfo& info, Entity weapon) const {
  const engine::World& world = GetWorld();
  // The melee flag is worked out only when the weapon entity changes. A change of components on
  // the same entity goes unnoticed.
  if (weapon != info.WeaponEntityCached) {
    info.WeaponEntityCached = weapon;
    info.IsMeleeWeaponActive = world.Has<battle::MeleeWeaponCharacteristics>(weapon);
  }
  // Reset before the early return; otherwise a character that puts its weapon away during a reload
  // would keep the flag.
  info.IsWeaponReloading = false;
  if (!world.Has<Weapon>(weapon)) return;
  // The two weapon states are looked up separately, and values whose state is absent keep what
  // they had, apart from the reload flag reset above.
  if (const auto* predicted = world.Get<battle::WeaponPredictedState>(weapon)) {
    info.WeaponFireMode = predicted->SelectedFireMode;
    info.WeaponPiercingPower = predicted->PiercingPower;
    info.WeaponMagazineCapacity = predicted->MagazineCapacity;
    info.WeaponAmmoInClip = predicted->AmmoInClip;
  }
  if (const auto* state = world.Get<battle::WeaponInterpolatedState>(weapon))
    info.IsWeaponReloading = IsWeaponReloading(state->Action);
}

void AiCharacterInfoUpdateSystem::InitializeBodyPartsInfo() {
  engine::World& world = GetWorld();
  Each(_withoutBodyParts, [&](Entity character) {
    auto& parts = *world.Get<AIBodyPartsTargetInfo>(character);
    for (const engine::LinkedEntity& linked : *world.Get<engine::LinkedEntities>(character)) {
      // A linked entity counts as a body part only if it has both the part link and a hit collider
      // owner.
      const auto* part = world.Get<battle::BodyPartLink>(linked.value);
      if (part && world.Has<battle::HitColliderOwner>(linked.value))
        parts.Add({.Entity = linked.value, .BodyPartId = part->Id});
    }
    // Without the tag the character stays in the query, so one whose parts are not linked yet is
    // tried again in the next update. Once a single part has been found, parts linked later are
    // not added.
    if (!parts.IsEmpty()) Commands().Add(character, AIBodyPartsTargetInfoHandledTag());
  });
}

// Removing AICharacterInfo also takes the entity out of the _gone query, so it is not released
// again.
void AiCharacterInfoUpdateSystem::Release() {
  Each(_gone, [this](Entity character) {
    Commands().Remove<AICharacterInfo>(character);
    Commands().Remove<AIBodyPartsTargetInfo>(character);
  });
}

void AiCharacterInfoUpdateSystem::Initialize() {
  Each(_new, [this](Entity character) {
    AICharacterInfo info;
    // The player ID is set only here; UpdateInfos does not refresh it. The other fields keep their
    // defaults until the character matches _known.
    info.PlayerId = GetWorld().Get<net::PlayerId>(character)->Value;
    Commands().Add(character, info);
    Commands().Add(character, AIBodyPartsTargetInfo());
  });
}

}  // namespace ai
