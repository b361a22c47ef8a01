#include "ui/items/screens/character/CharacterVisualController.h"

#include "battle/rules/character/HeldItemVisuals.h"
#include "battle/stage/animation/AnimatorParameterIds.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "engine/anim/Animator.h"
#include "engine/scene/Project.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BaseComponent.h"
#include "items/components/CharacterComponent.h"
#include "items/components/WeaponComponents.h"
#include "items/containers/SlotItemsContainer.h"

namespace ui {

void CharacterVisualController::Describe(engine::TypeBuilder<CharacterVisualController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &CharacterVisualController::_view);
  t.Field("_characterRoot", &CharacterVisualController::_characterRoot);
  t.Field("_weaponsSlotsPriority", &CharacterVisualController::_weaponsSlotsPriority);
  t.Field("_supportDeadState", &CharacterVisualController::_supportDeadState);
}

void CharacterVisualController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _itemTemplatesRepository = &scope.Get<items::IItemTemplatesRepository>();
}

void CharacterVisualController::InitializeFrom(items::Equipment* equipment, const core::UniqueId& characterTemplateId,
                                               bool isDead) {
  const bool isShown = equipment && equipment == _equipment && equipment->Version() == _shownVersion &&
                       characterTemplateId == _characterTemplateId && isDead == _isDead;
  if (isShown) return;
  _isDead = isDead;
  _equipment = equipment;
  _equipmentChanges = {};
  if (equipment) {
    _equipmentChanges = equipment->EquipmentChanged().Subscribe([this](const items::Equipment&) {
      if (IsVisible()) SetTicking(true);
    });
  }
  if (characterTemplateId == _characterTemplateId) return Refresh();

  ReleaseCharacter();
  _characterTemplateId = characterTemplateId;
  const items::Item* character = _itemTemplatesRepository->TryGetData(characterTemplateId);
  const auto* looks = character ? character->GetComponent<items::CharacterComponent>() : nullptr;
  if (!looks) return;
  const std::string& visualName = looks->UiVisualName().empty()
                                      ? character->GetComponent<items::BaseComponent>()->VisualName()
                                      : looks->UiVisualName();
  _loadingCharacter = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, visualName, [this](engine::SceneObject& object) { ShowCharacter(object); }, _characterRoot);
}

void CharacterVisualController::ShowCharacter(engine::SceneObject& character) {
  _character = &character;
  Refresh();
}

void CharacterVisualController::Refresh() {
  SetTicking(false);
  if (!_character) return;
  engine::SetLayerRecursively(*_character.Get(),
                              engine::FindLayer(_layer == CharacterLayer::Ghost ? "DroidGhostUI" : "UI"));
  UpdateWeapon();
  UpdateAnimator();
}

void CharacterVisualController::UpdateAnimator() const {
  auto* animator = _character.Get()->Find<engine::Animator>();
  if (!animator) return;
  battle::AnimatorParameterIds ids;
  ids.Init();
  const items::Item* weapon = FindWeapon();
  animator->SetBool(ids.IsDead, _isDead && _supportDeadState);
  animator->SetBool(ids.IsArmed, weapon != nullptr);
  animator->SetInt(ids.WeaponHandleType,
                   weapon ? weapon->GetComponent<items::IWeaponComponent>()->Handling().HandleAnimationType : 0);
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
  if (_equipment) _shownVersion = _equipment->Version();
  const items::Item* weapon = FindWeapon();
  const core::UniqueId weaponId = weapon ? weapon->Id() : core::UniqueId();
  if (weaponId == _weaponId) {
    if (_weapon) ShowModules(*weapon);
    return;
  }
  ReleaseWeapon();
  _weaponId = weaponId;
  if (!weapon) return;
  _loadingWeapon = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, weapon->GetComponent<items::BaseComponent>()->VisualName(),
      [this](engine::SceneObject& object) {
        _weapon = &object;
        battle::PutInHand(object, *_character.Get());
        Refresh();  // with its modules, and on the layer of the figure
      },
      _characterRoot);
}

void CharacterVisualController::ShowModules(const items::Item& weapon) const {
  auto* visual = _weapon.Get()->Find<battle::ItemVisualController>();
  const items::SlotItemsContainer* slots = items::GetSlots(weapon);
  if (visual && slots) visual->UpdateFrom(*slots, false, true);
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
