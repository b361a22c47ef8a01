/*
 * Carries weapon actions into animation and animation events back out. WeaponAnimator sets
 * triggers on the model's own animator and on a cached list of module animators, which is only as
 * fresh as the last OnModulesChanged. In the other direction, WeaponAnimationEventsForwarder calls
 * a method by name on its target object, and WeaponAdsSniperScopeController hands such an event to
 * the weapon now in the hands.
 */
#include "battle/stage/visuals/WeaponAnimator.h"

#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "core/utils/CheckUtils.h"
#include "engine/anim/Animator.h"
#include "engine/anim/CallByName.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void WeaponAnimator::Describe(engine::TypeBuilder<WeaponAnimator>& t) {
  t.Base<engine::Component>().Implements<IWeaponVisualPart>();
  t.Field("_animator", &WeaponAnimator::_animator);
}

void WeaponAnimator::OnCreate() {
  core::CheckUtils::ReferenceExistOrThrow(_animator, "_animator", Object().Name());
  _shoot = Utils::StringToHash("Shoot");
  _charge = Utils::StringToHash("Charge");
  _reloadStart = Utils::StringToHash("ReloadStart");
  _reload = Utils::StringToHash("Reload");
  _reloadEnd = Utils::StringToHash("ReloadEnd");
  _isAmmoCharged = Utils::StringToHash("IsAmmoCharged");
}

// The search below can also find _animator itself; listed here too, it would get each trigger
// twice.
void WeaponAnimator::RefreshNestedAnimators() {
  _nestedAnimators.clear();
  for (engine::Animator* animator : Object().FindAllBelow<engine::Animator>())
    if (animator != _animator.Get()) _nestedAnimators.emplace_back(animator);
}

void WeaponAnimator::Trigger(int32_t id, std::optional<bool> ammoCharged) {
  const auto trigger = [&](engine::Animator* animator) {
    if (!animator || !animator->IsActiveAndEnabled()) return;
    // The flag goes in before the trigger, so that the transition it starts can already see it.
    // Shot and Charge pass no value and leave the flag as it was.
    if (ammoCharged) animator->SetBool(_isAmmoCharged, *ammoCharged);
    animator->SetTrigger(id);
  };
  trigger(_animator.Get());
  for (const auto& animator : _nestedAnimators) trigger(animator.Get());
}

void WeaponAnimationEventsForwarder::Describe(engine::TypeBuilder<WeaponAnimationEventsForwarder>& t) {
  t.Base<engine::Component>();
  t.Field("_target", &WeaponAnimationEventsForwarder::_target);
  t.Method("OnShellSpawn", &WeaponAnimationEventsForwarder::OnShellSpawn);
  t.Method("OnAdsSniperScopeEnabled", &WeaponAnimationEventsForwarder::OnAdsSniperScopeEnabled);
}

void WeaponAnimationEventsForwarder::OnCreate() {
  core::CheckUtils::ReferenceExistOrThrow(_target, "_target", Object().Name());
}

// An unset target is skipped without a word; a target on which the call by name fails is logged.
static void Forward(const engine::Ref<engine::SceneObject>& target, std::string_view name) {
  static const engine::Logger kLog = engine::Logger::Get("WeaponAnimationEventsForwarder");
  if (target && !engine::CallByName(*target, name))
    kLog.Error("{Object} has no receiver for {Event}", target->Name(), name);
}

void WeaponAnimationEventsForwarder::OnShellSpawn() {
  Forward(_target, "OnShellSpawn");
}
void WeaponAnimationEventsForwarder::OnAdsSniperScopeEnabled() {
  Forward(_target, "OnAdsSniperScopeEnabled");
}

void WeaponAdsSniperScopeController::Describe(engine::TypeBuilder<WeaponAdsSniperScopeController>& t) {
  t.Base<engine::Component>();
  t.Field("_weaponAttachController", &WeaponAdsSniperScopeController::_weaponAttachController);
  t.Method("OnAdsSniperScopeEnabled", &WeaponAdsSniperScopeController::OnAdsSniperScopeEnabled);
}

// CurrentActiveWeapon gives null while the active weapon still waits to be removed, so the event
// is then dropped.
void WeaponAdsSniperScopeController::OnAdsSniperScopeEnabled() {
  const engine::SceneObject* weapon =
      _weaponAttachController ? _weaponAttachController->CurrentActiveWeapon() : nullptr;
  if (auto* visual = weapon ? weapon->Find<WeaponVisual>() : nullptr) visual->OnAdsSniperScopeEnabled();
}

}  // namespace battle
