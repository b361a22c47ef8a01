#pragma once

#include <vector>

#include "battle/stage/visuals/WeaponVisual.h"

namespace engine {
class Animator;
}

namespace battle {

class WeaponAttachController;

// Belongs on the root of a weapon's model whose parts move: passes what the weapon does to the animators of the model
// and of its modules.
class WeaponAnimator final : public engine::Component, public IWeaponVisualPart {
 public:
  ENGINE_TYPE(WeaponAnimator)

  void Shot() { Trigger(_shoot); }
  void Charge() { Trigger(_charge); }
  // The phases of a reload. With `ammoCharged`, a cartridge is still in the chamber.
  void ReloadStart(bool ammoCharged) { Trigger(_reloadStart, ammoCharged); }
  void Reload(bool ammoCharged) { Trigger(_reload, ammoCharged); }
  void ReloadEnd(bool ammoCharged) { Trigger(_reloadEnd, ammoCharged); }

  void OnCreate() override;
  void OnModulesChanged() override { RefreshNestedAnimators(); }

 private:
  void RefreshNestedAnimators();
  void Trigger(int32_t id, std::optional<bool> ammoCharged = {});

  engine::Ref<engine::Animator> _animator;
  std::vector<engine::Ref<engine::Animator>> _nestedAnimators;  // of the modules
  int32_t _shoot = 0, _charge = 0, _reloadStart = 0, _reload = 0, _reloadEnd = 0, _isAmmoCharged = 0;
};

// Belongs beside an animator whose clips raise events for another object: passes these on.
class WeaponAnimationEventsForwarder final : public engine::Component {
 public:
  ENGINE_TYPE(WeaponAnimationEventsForwarder)
  void OnCreate() override;
  void OnShellSpawn();             // the weapon throws the empty case out
  void OnAdsSniperScopeEnabled();  // the eye is at the scope

 private:
  engine::Ref<engine::SceneObject> _target;
};

// Belongs beside the animator of a figure: shows the magnified picture of the scope when a clip says that the eye is
// there.
class WeaponAdsSniperScopeController final : public engine::Component {
 public:
  ENGINE_TYPE(WeaponAdsSniperScopeController)
  void OnAdsSniperScopeEnabled();

 private:
  engine::Ref<WeaponAttachController> _weaponAttachController;
};

}  // namespace battle
