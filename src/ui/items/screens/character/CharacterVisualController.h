#pragma once

#include <vector>

#include "battle/stage/animation/AnimatorParameterIds.h"
#include "core/values/UniqueId.h"
#include "engine/base/Event.h"
#include "engine/tasks/Task.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemTemplatesRepository.h"
#include "ui/controllers/AbstractController.h"

namespace ui {

class AbstractSwitcher;

// A character in a screen, dressed and armed as its equipment says: the first of its weapons is in its hands. The
// template has a stage for it, with a camera that draws what is on the visible layers into a picture of the screen. It
// is seen once all of it is there.
class CharacterVisualController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CharacterVisualController)

  // How it looks from the next time on that it is shown: a ghost was lost in the raid.
  enum class CharacterLayer { Default = 0, Ghost = 1 };
  void SetLayer(CharacterLayer layer) { _layer = layer; }

  void InjectFrom(engine::Scope& scope) override;
  // Follows the equipment, which may be null, until Shutdown; while it isn't visible it has to be told by Refresh. The
  // same again, unchanged, costs nothing.
  void InitializeFrom(items::Equipment* equipment, const core::UniqueId& characterTemplateId, bool isDead);
  void Refresh() { UpdateEquipment(); }
  void Shutdown();
  bool HasEquipment() const { return _equipment != nullptr; }

  void OnUpdate() override;
  void OnDestroy() override { Shutdown(); }

 private:
  void LoadCharacter();
  void UpdateEquipment();
  void UpdateWeapon();
  void ShowModules(const items::Item& weapon) const;
  const items::Item* FindWeapon() const;
  bool IsWeaponLoaded() const;
  void ReleaseCharacter();
  void ReleaseWeapon();
  void UpdateAnimator() const;

  engine::Ref<AbstractSwitcher> _viewModeSwitcher;  // 1: the figure, 0: a simple view without one
  engine::Ref<engine::SceneObject> _characterRoot;
  std::vector<items::EquipmentSlotType> _visibleSlotsType;      // what it wears
  std::vector<items::EquipmentSlotType> _weaponsSlotsPriority;  // the first weapon is in its hands
  bool _loadUiVisual =
      false;  // the figure for screens, which strikes a pose; else that of the raids, which may lie dead
  bool _loadWeapon = false;
  bool _useSimplifiedVisual = false;
  int32_t _poseId = 1;
  bool _supportDeadState = false;

  const items::IItemTemplatesRepository* _itemTemplatesRepository = nullptr;
  battle::AnimatorParameterIds _animatorParameterIds;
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
  bool _updateEquipmentRequested = false;  // once for all changes of a frame
  bool _isDressed = false;
  bool _isShown = false;  // all that is there is on the visible layer
};

}  // namespace ui
