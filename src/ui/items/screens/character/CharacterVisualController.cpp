/*
 * Puts a character's figure on its stage and keeps clothes, weapons and pose in step with an
 * equipment. InitializeFrom starts the loading of the figure, whose callback runs UpdateEquipment,
 * which dresses it and goes on to UpdateWeapons. Later changes only set a flag, which OnUpdate
 * turns into one more UpdateEquipment. The parts finish loading at different times, so _isShown
 * stays false until OnUpdate finds clothes and weapons ready and moves the whole figure to its
 * visible layer.
 */
#include "ui/items/screens/character/CharacterVisualController.h"

#include <algorithm>
#include <utility>

#include "battle/rules/damage/DamagedPartsController.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "core/events/EventManager.h"
#include "engine/anim/Animator.h"
#include "engine/scene/Project.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/CharacterComponent.h"
#include "items/components/WeaponComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "ui/framework/style/Switchers.h"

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
  scope.Get(_itemTemplatesRepository, _eventManager);
  _animatorParameterIds.Init();
}

void CharacterVisualController::InitializeFrom(items::Equipment* equipment, const core::UniqueId& characterTemplateId,
                                               bool isDead) {
  // Null equipment never counts as shown, so a call with null takes the whole path below. The
  // version reveals changes inside the same object: with version 7 shown and 8 in the equipment,
  // the work is done again.
  const bool isShown = equipment && equipment == _equipment && equipment->Version() == _shownVersion &&
                       characterTemplateId == _characterTemplateId && isDead == _isDead;
  if (isShown) return;
  // Has to run before _equipment is replaced: StopFollowing takes a null _equipment as a sign that
  // nothing is subscribed.
  StopFollowing();
  _isDead = isDead;
  _equipment = equipment;
  if (equipment) {
    // A change while the character is hidden requests nothing, but |= keeps a request that is
    // already waiting.
    _equipmentChanges = equipment->EquipmentChanged().Subscribe(
        [this](const items::Equipment&) { _updateEquipmentRequested |= IsVisible(); });
    _eventManager->Subscribe<items::ContainerChangedEventArgs>(
        [this](const items::ContainerChangedEventArgs& eventArgs) {
          // Counts only containers that are shown weapons themselves, such as a rifle that gets a
          // new module. A change inside a worn backpack doesn't alter the figure.
          _updateEquipmentRequested |=
              std::ranges::count(_weapons, eventArgs.ContainerItemId, &ShownWeapon::ItemId) > 0;
        },
        this);
  }
  // With the same template the loaded figure is kept and only dressed anew. The new id is stored
  // afterwards, because ReleaseCharacter clears it.
  if (characterTemplateId != _characterTemplateId) ReleaseCharacter();
  _characterTemplateId = characterTemplateId;
  if (AbstractSwitcher* switcher = _viewModeSwitcher.Get()) switcher->SetState(_useSimplifiedVisual ? 0 : 1);
  if (_useSimplifiedVisual) return;
  _isShown = false;
  // A figure that is there is hidden and dressed again; if there is none and no load is running,
  // one begins. A running load of the same template is left alone, since its callback reads the
  // new _equipment anyway.
  if (engine::SceneObject* character = _character.Get()) {
    engine::SetLayerRecursively(*character, kLoadingLayer);
    UpdateEquipment();
  } else if (_loadingCharacter.IsFinished()) {
    LoadCharacter();
  }
}

void CharacterVisualController::SetLayer(CharacterLayer layer) {
  if (std::exchange(_layer, layer) != layer) _isShown = false;  // the next update applies the layer
}

// Without the template, or if it lacks one of the two components, nothing is loaded and the stage
// stays empty. A character without a visual of its own for the UI falls back to the base visual,
// even with _loadUiVisual.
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
  // Noted only after the check for a figure, so that a call that had nothing to dress doesn't
  // record the version as shown.
  _shownVersion = _equipment->Version();
  // Reset before UpdateFrom, so that it can't overwrite the true that the callback sets. A figure
  // without an outfit controller has nothing to wait for and counts as dressed at once.
  _isDressed = false;
  if (auto* parts = _isDead ? character->Find<battle::DamagedPartsController>() : nullptr)
    parts->ShowParts(*_equipment);
  if (auto* outfit = character->Find<battle::EquipmentVisualController>()) {
    outfit->SetWhenEmptyHideTillFullyLoaded(true);
    outfit->UpdateFrom(*_equipment, &_visibleSlotsType, [this] { _isDressed = true; });
  } else {
    _isDressed = true;
  }
  UpdateWeapons();
}

void CharacterVisualController::OnUpdate() {
  if (_updateEquipmentRequested) UpdateEquipment();
  engine::SceneObject* character = _character.Get();
  if (!character) return;
  UpdateAnimator();
  // Without equipment there is nothing to wait for, and the figure appears as soon as it is
  // loaded. Otherwise both clothes and weapons have to be ready, so that the player doesn't see it
  // half dressed.
  if (_isShown || (_equipment && !(_isDressed && AreWeaponsLoaded()))) return;
  engine::SetLayerRecursively(*character, engine::FindLayer(_layer == CharacterLayer::Ghost ? "DroidGhostUI" : "UI"));
  _isShown = true;
}

// Runs in each update, also before the figure is shown, so that it already stands in its pose when
// it appears. Needs a loaded _character. The figure of the raids gets only the dead flag, the one
// for screens only the pose and the grip on its weapon.
void CharacterVisualController::UpdateAnimator() const {
  auto* animator = _character->Find<engine::Animator>();
  if (!animator) return;
  const battle::AnimatorParameterIds& ids = _animatorParameterIds;
  if (!_loadUiVisual) return animator->SetBool(ids.IsDead, _isDead && _supportDeadState);
  animator->SetInt(ids.Pose, _poseId);
  const items::IWeaponComponent* component = nullptr;
  // Stops at the first weapon by slot priority, the same one that FindWeapons puts first, so the
  // grip matches the weapon in the hands. Items that aren't weapons are passed over.
  if (_equipment && _loadWeapon)
    for (size_t i = 0; i < _weaponsSlotsPriority.size() && !component; ++i)
      if (const items::Item* item = _equipment->GetItemFromSlot(_weaponsSlotsPriority[i]))
        component = item->GetComponent<items::IWeaponComponent>();
  // -1 stands for empty hands. The tactical type is then left at its last value.
  animator->SetInt(ids.WeaponHandleType, component ? component->Handling().HandleAnimationType : -1);
  if (component) animator->SetInt(ids.WeaponTacticalHandleType, component->Handling().TacticalHandleAnimationType);
}

// --- Weapons

std::vector<const items::Item*> CharacterVisualController::FindWeapons() const {
  std::vector<const items::Item*> weapons;
  if (!_equipment || !_loadWeapon) return weapons;
  // The order of the slots is the order of the result. If the first slot is empty, the second
  // holds a rifle and the third a pistol, the rifle gets index 0 and goes into the hands.
  for (const items::EquipmentSlotType slotType : _weaponsSlotsPriority) {
    const items::Item* item = _equipment->GetItemFromSlot(slotType);
    if (item && item->HasComponent<items::IWeaponComponent>()) weapons.push_back(item);
  }
  return weapons;
}

// Compares by item id, so that a weapon that only moved to another slot isn't loaded again. With A
// and B shown and B and C worn, A is released, B gets its modules updated and C starts to load.
void CharacterVisualController::UpdateWeapons() {
  const std::vector<const items::Item*> weapons = FindWeapons();
  std::erase_if(_weapons, [&](ShownWeapon& shown) {
    if (std::ranges::find(weapons, shown.ItemId, &items::Item::Id) != weapons.end()) return false;
    ReleaseWeapon(shown);
    return true;
  });
  for (const items::Item* weapon : weapons) {
    const auto shown = std::ranges::find(_weapons, weapon->Id(), &ShownWeapon::ItemId);
    if (shown != _weapons.end())
      ShowModules(*shown);
    else
      LoadWeapon(*weapon);
  }
  _isShown = false;  // the next update gives new weapons and modules the character's layer
  HangWeapons();
}

void CharacterVisualController::LoadWeapon(const items::Item& weapon) {
  // The entry exists before the load starts, so the callback finds it even if it runs at once. It
  // searches by id, because other weapons may come and go meanwhile and move the entries.
  // ReleaseWeapon stops the load before an entry is erased.
  _weapons.push_back({.ItemId = weapon.Id()});
  _weapons.back().Loading = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, weapon.GetComponent<items::BaseComponent>()->VisualName(),
      [this, itemId = weapon.Id()](engine::SceneObject& object) {
        const auto shown = std::ranges::find(_weapons, itemId, &ShownWeapon::ItemId);
        shown->Visual = &object;
        ShowModules(*shown);
        HangWeapons();
      },
      _characterRoot);
}

void CharacterVisualController::ShowModules(const ShownWeapon& weapon) const {
  // While the weapon is still loading there is no visual and nothing happens; the callback in
  // LoadWeapon calls this again.
  auto* visual = weapon.Visual ? weapon.Visual->Find<battle::ItemVisualController>() : nullptr;
  const items::Item* item = _equipment->FindItem(weapon.ItemId);
  const items::SlotItemsContainer* slots = item ? items::GetSlots(*item) : nullptr;
  if (visual && slots) visual->UpdateFrom(*slots, false, true);
}

void CharacterVisualController::HangWeapons() {
  auto* controller = _character->Find<battle::WeaponAttachController>();
  if (!controller) return;
  const std::vector<const items::Item*> weapons = FindWeapons();
  // From last to first: the weapon that was in the hands makes room before the new one gets there.
  for (size_t i = weapons.size(); i-- > 0;) {
    const auto shown = std::ranges::find(_weapons, weapons[i]->Id(), &ShownWeapon::ItemId);
    engine::SceneObject* visual = shown != _weapons.end() ? shown->Visual.Get() : nullptr;
    // A weapon that is still loading is left out here and hung up by its own callback, which goes
    // through all weapons again.
    if (!visual) continue;
    const items::WeaponHandlingData& handling = weapons[i]->GetComponent<items::IWeaponComponent>()->Handling();
    controller->AddWeapon(*visual, handling.InactiveAttachPoint, true);
    controller->SetWeaponActive(*visual, i == 0, false, false);
  }
}

bool CharacterVisualController::AreWeaponsLoaded() const {
  return std::ranges::all_of(_weapons, [](const ShownWeapon& weapon) {
    // A load that ended without a visual counts as done, so one failed weapon doesn't keep the
    // character hidden. With no weapons the result is true.
    if (!weapon.Loading.IsFinished()) return false;
    auto* visual = weapon.Visual ? weapon.Visual->Find<battle::ItemVisualController>() : nullptr;
    return !visual || visual->CheckAssetsLoaded();
  });
}

// --- Releasing

void CharacterVisualController::ReleaseWeapon(ShownWeapon& weapon) {
  // Stopped first, so that the load doesn't deliver a visual for an entry that is going away. The
  // visual then leaves the attach controller before its instance is released, so that the
  // controller doesn't keep hold of it.
  weapon.Loading.Stop();
  auto* controller = _character ? _character->Find<battle::WeaponAttachController>() : nullptr;
  if (controller && weapon.Visual) controller->RemoveWeapon(*weapon.Visual);
  battle::AssetLoadUtils::ReleaseInstance(weapon.Visual);
}

void CharacterVisualController::ReleaseCharacter() {
  // The weapons go first, because ReleaseWeapon needs the attach controller of the figure that is
  // released below.
  for (ShownWeapon& weapon : _weapons) ReleaseWeapon(weapon);
  _weapons.clear();
  _loadingCharacter.Stop();
  battle::AssetLoadUtils::ReleaseInstance(_character);
  _characterTemplateId = {};
}

void CharacterVisualController::StopFollowing() {
  // Subscriptions exist only while _equipment is set, so a repeated call ends here. That lets
  // OnDestroy follow an earlier Shutdown.
  if (!std::exchange(_equipment, nullptr)) return;
  _equipmentChanges = {};
  _eventManager->UnsubscribeByKey(this);
}

void CharacterVisualController::Shutdown() {
  StopFollowing();
  ReleaseCharacter();
}

}  // namespace ui
