/*
 * Chooses the flash and smoke effects of a weapon and throws out its empty cases. When modules
 * change, the flash of an active module is cached, and the getter prefers it to the weapon's own.
 * A case is made in one of two ways: SpawnAmmoShell creates it at once in the caller's command
 * buffer, or leaves it pending until a clip calls OnShellSpawn. SetAmmoShellEntityTemplate has to
 * come before either, since a shot without a template leaves no case.
 */
#include "battle/stage/visuals/WeaponVfx.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Quat;
using engine::Vec3;

void WeaponVfx::OverrideTemplate::Describe(engine::TypeBuilder<OverrideTemplate>& t) {
  t.Field("_templateStringId", &OverrideTemplate::ItemTemplateId);
  t.Field("VfxTemplate", &OverrideTemplate::VfxTemplate);
}
void WeaponVfx::SmokeFx::Describe(engine::TypeBuilder<SmokeFx>& t) {
  t.Field("VfxTemplate", &SmokeFx::VfxTemplate);
  t.Field("VfxTemplateFromItem", &SmokeFx::VfxTemplateFromItem);
  t.Field("SmokeDelayInTick", &SmokeFx::SmokeDelayInTick);
  t.Field("MinSmokeToSpawn", &SmokeFx::MinSmokeToSpawn);
  t.Field("MaxSmokeToSpawn", &SmokeFx::MaxSmokeToSpawn);
}
void WeaponVfx::MuzzleFlashFx::Describe(engine::TypeBuilder<MuzzleFlashFx>& t) {
  t.Field("VfxTemplate", &MuzzleFlashFx::VfxTemplate);
}
void WeaponVfx::AmmoShellFx::Describe(engine::TypeBuilder<AmmoShellFx>& t) {
  t.Field("ShellTemplate", &AmmoShellFx::ShellTemplate);
  t.Field("ShellTemplateFromItem", &AmmoShellFx::ShellTemplateFromItem);
  t.Field("SpawnPoint", &AmmoShellFx::SpawnPoint);
  t.Field("ImpulseDirection", &AmmoShellFx::ImpulseDirection);
  t.Field("ImpulseForceRange", &AmmoShellFx::ImpulseForceRange);
  t.Field("ImpulsePoint", &AmmoShellFx::ImpulsePoint);
  t.Field("ImpulseAngleDeviation", &AmmoShellFx::ImpulseAngleDeviation);
  t.Field("AngularImpulseMultiplayerRange", &AmmoShellFx::AngularImpulseMultiplayerRange);
  t.Field("ShellSpawnFromAnimation", &AmmoShellFx::ShellSpawnFromAnimation);
}
void WeaponVfx::Describe(engine::TypeBuilder<WeaponVfx>& t) {
  t.Base<engine::Component>().Implements<IWeaponVisualPart>();
  t.Field("SmokeEffect", &WeaponVfx::SmokeEffect);
  t.Field("MuzzleFlash", &WeaponVfx::MuzzleFlash);
  t.Field("AmmoShell", &WeaponVfx::AmmoShell);
  // Registered by name because clips call it.
  t.Method("OnShellSpawn", &WeaponVfx::OnShellSpawn);
}
void ModuleMuzzleFlashFx::Describe(engine::TypeBuilder<ModuleMuzzleFlashFx>& t) {
  t.Base<engine::Component>();
  t.Field("VfxTemplate", &ModuleMuzzleFlashFx::VfxTemplate);
}

// Also resets the cached template when no active module is found, so taking the module off brings
// back the weapon's own flash.
void WeaponVfx::OnModulesChanged() {
  const auto* module = Object().FindBelow<ModuleMuzzleFlashFx>(engine::Search::Active);
  _muzzleFlashVfxFromModuleTemplate = module ? module->VfxTemplate : engine::AssetRef<engine::Template>();
}

// --- Muzzle

const engine::SceneObject* WeaponVfx::GetMuzzleFlashVfxTemplate() const {
  // A module whose template is empty counts as no module here: the weapon's own flash is used.
  const auto& flash = _muzzleFlashVfxFromModuleTemplate ? _muzzleFlashVfxFromModuleTemplate : MuzzleFlash.VfxTemplate;
  return flash ? &flash->Root() : nullptr;
}

const engine::SceneObject* WeaponVfx::GetSmokeVfxTemplate(const core::UniqueId& muzzleDeviceTemplateId) const {
  const auto& overrides = SmokeEffect.VfxTemplateFromItem;
  // The first override with this id wins. An empty id skips the search, so it can't match an
  // override whose own id was left empty.
  const auto found = muzzleDeviceTemplateId.IsEmpty()
                         ? overrides.end()
                         : std::ranges::find(overrides, muzzleDeviceTemplateId, &OverrideTemplate::ItemTemplateId);
  // An override that matches but has no template means no smoke for that device; it doesn't fall
  // back to the default.
  const auto& smoke = found == overrides.end() ? SmokeEffect.VfxTemplate : found->VfxTemplate;
  return smoke ? &smoke->Root() : nullptr;
}

// The upper bound is excluded: the defaults 1 and 3 give one or two.
int32_t WeaponVfx::SmokeToSpawn() const {
  return engine::PresentationRandom::Int(SmokeEffect.MinSmokeToSpawn, SmokeEffect.MaxSmokeToSpawn);
}

// --- Ejected cases

void WeaponVfx::SetAmmoShellEntityTemplate(engine::Entity entityTemplate, const engine::World& world) {
  _ammoShellTemplate = entityTemplate;
  _world = world;
}

// Without a template nothing becomes pending either. The pending state is a flag, not a count: two
// shots before the clip's call give one case.
void WeaponVfx::SpawnAmmoShell(engine::CommandBuffer& commands) {
  if (!_ammoShellTemplate) return;
  if (AmmoShell.ShellSpawnFromAnimation)
    _isShellPending = true;
  else
    CreateAmmoShell(commands);
}

// A clip's call without a pending shot does nothing. A clip has no command buffer to pass, so the
// one of the remembered world is used, and that world may be gone by now.
void WeaponVfx::OnShellSpawn() {
  engine::World* world = _world.Get();
  if (!world || !_isShellPending || !CanSpawnShell()) return;
  _isShellPending = false;
  CreateAmmoShell(world->Commands(engine::Point::EndInitialization));
}

void WeaponVfx::CreateAmmoShell(engine::CommandBuffer& commands) const {
  const engine::Transform* point = AmmoShell.SpawnPoint.Get();
  if (!point) return;
  // A case right before the camera, which is near when the player stands with his back to a wall, would fill the view.
  constexpr float kNear = 1.3f;
  const engine::Camera* camera = engine::Camera::Main();
  // Without a main camera there is no distance to test, and the case is made.
  if (camera && Distance(camera->GetTransform().Position(), point->Position()) < kNear) return;
  const auto draw = [](engine::Vec2 range) { return engine::PresentationRandom::Float(range.x, range.y); };
  // The deviation is multiplied on the right, so it turns about the up axis of the spawn point,
  // not that of the world.
  const Quat turn = point->Rotation() * Quat::Euler(0, draw(AmmoShell.ImpulseAngleDeviation), 0);
  // Normalizing leaves the speed to the range alone: the direction (1, 0, -1) with a draw of 1.4
  // gives about (0.99, 0, -0.99) before the turn.
  const Vec3 velocity = Rotate(turn, engine::Normalize(AmmoShell.ImpulseDirection) * draw(AmmoShell.ImpulseForceRange));
  const Vec3 lever = Rotate(point->Rotation(), AmmoShell.ImpulsePoint);
  // The spin is at right angles to both lever and velocity. For an unturned point, a lever of (0,
  // 0, 0.1) and a velocity of (1, 0, -1) with multiplier 1 give (0, 0.1, 0). A lever of zero, or
  // one along the velocity, gives no spin.
  const Vec3 spin = engine::Cross(lever, velocity * draw(AmmoShell.AngularImpulseMultiplayerRange));
  const engine::Entity shell = commands.Instantiate(_ammoShellTemplate);
  commands.Set(shell, engine::Position{point->Position()});
  commands.Set(shell, engine::Rotation{point->Rotation()});
  commands.Set(shell, engine::Velocity{velocity, spin});
}

}  // namespace battle
