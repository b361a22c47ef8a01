#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/Event.h"
#include "engine/math/Types.h"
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
  void SetLayer(CharacterLayer layer);

  void InjectFrom(engine::Scope& scope) override;
  // Follows the equipment, which may be null, until Shutdown. The same again, unchanged, costs nothing.
  void InitializeFrom(items::Equipment* equipment, const core::UniqueId& characterTemplateId, bool isDead);
  // Arms it as it is armed now.
  void Refresh();
  void Shutdown();
  bool HasEquipment() const { return _equipment != nullptr; }

  void OnUpdate() override;
  void OnDestroy() override { Shutdown(); }

 private:
  engine::Task<> LoadCharacter();
  engine::Task<> LoadWeapon();
  void ReleaseWeapon();
  const items::Item* FindWeapon() const;
  // With all that is on it.
  void SetLayerOf(engine::SceneObject& object) const;
  void UpdateAnimator() const;

  engine::Ref<engine::SceneObject> _characterRoot;
  std::vector<items::EquipmentSlotType> _weaponsSlotsPriority;  // the first weapon is in its hands
  bool _supportDeadState = false;                               // a dead one lies there

  const items::IItemTemplatesRepository* _itemTemplatesRepository = nullptr;
  items::Equipment* _equipment = nullptr;
  engine::Subscription _equipmentChanges;
  int32_t _equipmentVersion = 0;
  core::UniqueId _characterTemplateId;
  bool _isDead = false;
  CharacterLayer _layer = CharacterLayer::Default;

  engine::Ref<engine::SceneObject> _character;
  engine::Ref<engine::SceneObject> _weapon;
  core::UniqueId _weaponId;  // also while it is loaded
  bool _updateEquipmentRequested = false;
  engine::Task<> _loadingCharacter;
  engine::Task<> _loadingWeapon;
};

}  // namespace ui
