#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/Event.h"
#include "engine/tasks/Task.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemTemplatesRepository.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class Animator;
}

namespace ui {

// A character in a screen, armed with the first of its weapons. The template has a stage for it, with a camera that
// draws what is on the visible layers into a picture of the screen.
class CharacterVisualController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CharacterVisualController)

  // How it looks from the next time on that it is shown: a ghost was lost in the raid.
  enum class CharacterLayer { Default = 0, Ghost = 1 };
  void SetLayer(CharacterLayer layer) { _layer = layer; }

  void InjectFrom(engine::Scope& scope) override;
  // Follows the equipment, which may be null, until Shutdown. The same again, unchanged, costs nothing.
  void InitializeFrom(items::Equipment* equipment, const core::UniqueId& characterTemplateId, bool isDead);
  // Arms it as it is armed now.
  void Refresh();
  void Shutdown();
  bool HasEquipment() const { return _equipment != nullptr; }

  void OnUpdate() override { Refresh(); }  // once for all changes of a frame
  void OnDestroy() override { Shutdown(); }

 private:
  void ShowCharacter(engine::SceneObject& character);
  void UpdateWeapon();
  void ShowModules(const items::Item& weapon) const;
  const items::Item* FindWeapon() const;
  void ReleaseCharacter();
  void ReleaseWeapon();
  void UpdateAnimator() const;

  engine::Ref<engine::SceneObject> _characterRoot;
  std::vector<items::EquipmentSlotType> _weaponsSlotsPriority;  // the first weapon is in its hands
  bool _supportDeadState = false;                               // a dead one lies there

  const items::IItemTemplatesRepository* _itemTemplatesRepository = nullptr;
  CharacterLayer _layer = CharacterLayer::Default;
  items::Equipment* _equipment = nullptr;
  engine::Subscription _equipmentChanges;
  int32_t _shownVersion = 0;  // of the equipment
  core::UniqueId _characterTemplateId;
  bool _isDead = false;

  engine::Ref<engine::SceneObject> _character;
  engine::Ref<engine::SceneObject> _weapon;
  core::UniqueId _weaponId;  // of the one that is there or on its way
  engine::Task<> _loadingCharacter;
  engine::Task<> _loadingWeapon;
};

}  // namespace ui
