#pragma once

#include <vector>

#include "battle/stage/animation/AnimatorParameterIds.h"
#include "core/values/UniqueId.h"
#include "engine/base/Event.h"
#include "engine/tasks/Task.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemTemplatesRepository.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class EventManager;
}

namespace ui {

class AbstractSwitcher;

// Shows a character in a screen, with the clothes and weapons of an equipment. The template has a stage for the
// character, with a camera that draws the objects on the visible layers into a picture of the screen. The character
// appears once all its parts are loaded.
class CharacterVisualController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CharacterVisualController)

  // A ghost is a character that was lost in the raid.
  enum class CharacterLayer { Default = 0, Ghost = 1 };
  void SetLayer(CharacterLayer layer);

  void InjectFrom(engine::Scope& scope) override;
  // Follows the changes of the equipment, which may be null, until Shutdown. While the character isn't visible, call
  // Refresh after changes. Calling it again with an unchanged equipment costs nothing.
  void InitializeFrom(items::Equipment* equipment, const core::UniqueId& characterTemplateId, bool isDead);
  void Refresh() { UpdateEquipment(); }
  void Shutdown();
  bool HasEquipment() const { return _equipment != nullptr; }

  void OnUpdate() override;
  void OnDestroy() override { Shutdown(); }

 private:
  struct ShownWeapon {
    core::UniqueId ItemId;
    engine::Ref<engine::SceneObject> Visual;
    engine::Task<> Loading;
  };

  void StopFollowing();
  void LoadCharacter();
  void UpdateEquipment();
  void UpdateWeapons();
  void LoadWeapon(const items::Item& weapon);
  void ShowModules(const ShownWeapon& weapon) const;
  std::vector<const items::Item*> FindWeapons() const;  // the first one is in the hands
  void HangWeapons();
  bool AreWeaponsLoaded() const;
  void ReleaseCharacter();
  void ReleaseWeapon(ShownWeapon& weapon);
  void UpdateAnimator() const;

  engine::Ref<AbstractSwitcher> _viewModeSwitcher;  // 1: the figure; 0: a simple view without a figure
  engine::Ref<engine::SceneObject> _characterRoot;
  std::vector<items::EquipmentSlotType> _visibleSlotsType;  // the slots whose items the figure shows
  std::vector<items::EquipmentSlotType>
      _weaponsSlotsPriority;  // the first weapon in these slots is in the hands, others hang on the body
  bool _loadUiVisual =
      false;  // true: the figure for screens, which strikes a pose; false: the figure of the raids, which may lie dead
  bool _loadWeapon = false;
  bool _useSimplifiedVisual = false;
  int32_t _poseId = 1;
  bool _supportDeadState = false;

  const items::IItemTemplatesRepository* _itemTemplatesRepository = nullptr;
  core::EventManager* _eventManager = nullptr;
  battle::AnimatorParameterIds _animatorParameterIds;
  CharacterLayer _layer = CharacterLayer::Default;
  items::Equipment* _equipment = nullptr;
  engine::Subscription _equipmentChanges;
  int32_t _shownVersion = 0;  // the version of the equipment that is shown
  core::UniqueId _characterTemplateId;
  bool _isDead = false;

  engine::Ref<engine::SceneObject> _character;
  std::vector<ShownWeapon> _weapons;  // those that are shown or loading
  engine::Task<> _loadingCharacter;
  bool _updateEquipmentRequested = false;  // collects all changes of a frame for one update
  bool _isDressed = false;
  bool _isShown = false;  // the loaded parts are on the visible layer
};

}  // namespace ui
