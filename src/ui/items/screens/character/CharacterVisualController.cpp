#include "ui/items/screens/character/CharacterVisualController.h"

#include "battle/rules/character/HeldItemVisuals.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "engine/anim/Animator.h"
#include "engine/scene/Project.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BaseComponent.h"
#include "items/components/CharacterComponent.h"
#include "items/components/WeaponComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "ui/framework/Switchers.h"

namespace ui {

namespace {

constexpr int kLoadingLayer = 0;  // the stage's camera doesn't draw it

}

void CharacterVisualController::Describe(engine::TypeBuilder<CharacterVisualController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &CharacterVisualController::_view);
  t.Field("_viewModeSwitcher", &CharacterVisualController::_viewModeSwitcher);
  t.Field("_characterRoot", &CharacterVisualController::_characterRoot);
  t.Field("_visibleSlotsType", &CharacterVisualController::_visibleSlotsType);
  t.Field("_weaponsSlotsPriority", &CharacterVisualController::_weaponsSlotsPriority);
  t.Field("_loadUiVisual", &CharacterVisualController::_loadUiVisual);
  t.Field("_loadWeapon", &CharacterVisualController::_loadWeapon);
  t.Field("_useSimplifiedVisual", &CharacterVisualController::_useSimplifiedVisual);
  t.Field("_poseId", &CharacterVisualController::_poseId);
  t.Field("_supportDeadState", &CharacterVisualController::_supportDeadState);
}

void CharacterVisualController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _itemTemplatesRepository = &scope.Get<items::IItemTemplatesRepository>();
  _animatorParameterIds.Init();
}

void CharacterVisualController::InitializeFrom(items::Equipment* equipment, const core::UniqueId& characterTemplateId,
                                               bool isDead) {
  const bool isShown = equipment && equipment == _equipment && equipment->Version() == _shownVersion &&
                       characterTemplateId == _characterTemplateId && isDead == _isDead;
  if (isShown) return;
  _isDead = isDead;
  _equipment = equipment;
  _equipmentChanges = {};
  if (equipment)
    _equipmentChanges = equipment->EquipmentChanged().Subscribe(
        [this](const items::Equipment&) { _updateEquipmentRequested |= IsVisible(); });
  if (characterTemplateId != _characterTemplateId) ReleaseCharacter();
  _characterTemplateId = characterTemplateId;
  if (AbstractSwitcher* switcher = _viewModeSwitcher.Get()) switcher->SetState(_useSimplifiedVisual ? 0 : 1);
  if (_useSimplifiedVisual) return;
  _isShown = false;
  if (engine::SceneObject* character = _character.Get()) {
    engine::SetLayerRecursively(*character, kLoadingLayer);
    UpdateEquipment();
  } else if (_loadingCharacter.IsFinished()) {
    LoadCharacter();
  }
}

void CharacterVisualController::LoadCharacter() {
  const items::Item* character = _itemTemplatesRepository->TryGetData(_characterTemplateId);
  const auto* base = character ? character->GetComponent<items::BaseComponent>() : nullptr;
  const auto* looks = character ? character->GetComponent<items::CharacterComponent>() : nullptr;
  if (!base || !looks) return;
  const bool hasOwnVisual = _loadUiVisual && !looks->UiVisualName().empty();
  _loadingCharacter = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, hasOwnVisual ? looks->UiVisualName() : base->VisualName(),
      [this](engine::SceneObject& object) {
        _character = &object;
        UpdateEquipment();
      },
      _characterRoot);
}

void CharacterVisualController::UpdateEquipment() {
  _updateEquipmentRequested = false;
  const engine::SceneObject* character = _character.Get();
  if (!character || !_equipment) return;
  _shownVersion = _equipment->Version();
  _isDressed = false;
  if (auto* outfit = character->Find<battle::EquipmentVisualController>()) {
    outfit->SetWhenEmptyHideTillFullyLoaded(true);
    outfit->UpdateFrom(*_equipment, &_visibleSlotsType, [this] { _isDressed = true; });
  } else {
    _isDressed = true;
  }
  if (_loadWeapon) UpdateWeapon();
}

void CharacterVisualController::OnUpdate() {
  if (_updateEquipmentRequested) UpdateEquipment();
  engine::SceneObject* character = _character.Get();
  if (!character) return;
  UpdateAnimator();
  if (_isShown || (_equipment && !(_isDressed && IsWeaponLoaded()))) return;
  engine::SetLayerRecursively(*character, engine::FindLayer(_layer == CharacterLayer::Ghost ? "DroidGhostUI" : "UI"));
  _isShown = true;
}

void CharacterVisualController::UpdateAnimator() const {
  auto* animator = _character->Find<engine::Animator>();
  if (!animator) return;
  const battle::AnimatorParameterIds& ids = _animatorParameterIds;
  if (!_loadUiVisual) return animator->SetBool(ids.IsDead, _isDead && _supportDeadState);
  animator->SetInt(ids.Pose, _poseId);
  const items::Item* weapon = _loadWeapon ? FindWeapon() : nullptr;
  const auto* component = weapon ? weapon->GetComponent<items::IWeaponComponent>() : nullptr;
  animator->SetInt(ids.WeaponHandleType, component ? component->Handling().HandleAnimationType : -1);
  if (component) animator->SetInt(ids.WeaponTacticalHandleType, component->Handling().TacticalHandleAnimationType);
}

// --- What it holds

const items::Item* CharacterVisualController::FindWeapon() const {
  if (!_equipment) return nullptr;
  for (const items::EquipmentSlotType slotType : _weaponsSlotsPriority) {
    const items::Item* item = _equipment->GetItemFromSlot(slotType);
    if (item && item->HasComponent<items::IWeaponComponent>()) return item;
  }
  return nullptr;
}

void CharacterVisualController::UpdateWeapon() {
  const items::Item* weapon = FindWeapon();
  const core::UniqueId weaponId = weapon ? weapon->Id() : core::UniqueId();
  if (weaponId == _weaponId) {
    if (_weapon) ShowModules(*weapon);
    return;
  }
  ReleaseWeapon();
  _weaponId = weaponId;
  if (!weapon) return;
  _isShown = false;  // it comes on a layer of its own
  _loadingWeapon = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, weapon->GetComponent<items::BaseComponent>()->VisualName(),
      [this](engine::SceneObject& object) {
        _weapon = &object;
        battle::PutInHand(object, *_character);
        if (const items::Item* item = FindWeapon()) ShowModules(*item);
      },
      _characterRoot);
}

void CharacterVisualController::ShowModules(const items::Item& weapon) const {
  auto* visual = _weapon->Find<battle::ItemVisualController>();
  const items::SlotItemsContainer* slots = items::GetSlots(weapon);
  if (visual && slots) visual->UpdateFrom(*slots, false, true);
}

bool CharacterVisualController::IsWeaponLoaded() const {
  if (!_loadingWeapon.IsFinished()) return false;
  auto* visual = _weapon ? _weapon->Find<battle::ItemVisualController>() : nullptr;
  return !visual || visual->CheckAssetsLoaded();
}

// --- The end

void CharacterVisualController::ReleaseWeapon() {
  _loadingWeapon.Stop();
  battle::AssetLoadUtils::ReleaseInstance(_weapon);
  _weaponId = {};
}

void CharacterVisualController::ReleaseCharacter() {
  ReleaseWeapon();
  _loadingCharacter.Stop();
  battle::AssetLoadUtils::ReleaseInstance(_character);
  _characterTemplateId = {};
}

void CharacterVisualController::Shutdown() {
  _equipmentChanges = {};
  _equipment = nullptr;
  ReleaseCharacter();
}

}  // namespace ui
