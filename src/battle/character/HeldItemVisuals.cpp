/*
 * Shows in each character's hand the model of the item it uses, and tells the animator how it is
 * armed, aims and reloads. One record per character remembers the item shown and the entity of its
 * model. Update replaces the model when the item changes and, as the model's scene object may turn
 * up later, tries in each update to attach it until that works. Clean has to be called as well,
 * since Update isn't reached for characters that are gone.
 */
#include "battle/character/HeldItemVisuals.h"

#include <algorithm>

#include "battle/character/AimingState.h"
#include "battle/character/CharacterState.h"
#include "battle/scene/HybridCompanion.h"
#include "battle/session/BattleSession.h"
#include "battle/weapons/WeaponState.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/anim/Animator.h"
#include "engine/entity/World.h"
#include "items/components/BaseComponent.h"
#include "items/components/WeaponComponents.h"

namespace battle {

using engine::Entity;

namespace {

constexpr const char* kHand = "Hand_R";
constexpr engine::Vec3 kPlaceInHand = {0, -0.05f, 0};

// What it works with, else what it has in its hands.
const items::Item* FindItem(engine::World& world, const CharacterState& state) {
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  if (!session) return nullptr;
  // A template id takes precedence over the equipment. Either lookup may find nothing, so callers
  // have to handle null.
  if (state.ActiveItemTemplateId.IsEmpty()) return session->ItemsManager().Find(state.ActiveEquipmentId);
  return session->GetLoadableRepositoryManager().GetRepository<items::IItemTemplatesRepository>()->TryGetData(
      state.ActiveItemTemplateId);
}

// A character without a weapon link, or a weapon without this state, counts as not reloading.
bool IsReloadingWeapon(const engine::World& world, Entity character) {
  const auto* link = world.Get<WeaponLink>(character);
  const auto* weapon = link ? world.Get<WeaponInterpolatedState>(link->Value) : nullptr;
  return weapon && IsReloading(weapon->Action);
}

}  // namespace

// No item and an item without a weapon component are treated alike: unarmed, with handle type 0.
// The angle's sign is turned, so a pitch of 30 is passed as -30.
void SetArms(engine::Animator& animator, const items::Item* item, float pitch) {
  static const int32_t isArmed = engine::AnimHash("IsArmed");
  static const int32_t weaponHandleType = engine::AnimHash("WeaponHandleType");
  static const int32_t aimingAngle = engine::AnimHash("Aiming Angle");
  const auto* weapon = item ? item->GetComponent<items::IWeaponComponent>() : nullptr;
  animator.SetBool(isArmed, weapon != nullptr);
  animator.SetInt(weaponHandleType, weapon ? weapon->Handling().HandleAnimationType : 0);
  animator.SetFloat(aimingAngle, -pitch);
}

// Returns false if the figure has no such hand, and the caller tries again in its next update. The
// pose is set after the parent because it is relative to the hand.
bool PutInHand(engine::SceneObject& model, const engine::SceneObject& figure) {
  engine::SceneObject* hand = figure.FindChild(kHand);
  if (!hand) return false;
  model.SetParent(hand, false);
  model.GetTransform().SetLocalPose(kPlaceInHand, engine::Quat::Euler(90, 0, 0));  // fingers point along the barrel
  return true;
}

void HeldItemVisuals::Update(engine::World& world, Entity character, engine::Animator& animator) {
  const items::Item* item = FindItem(world, *world.Get<CharacterState>(character));
  SetArms(animator, item, world.Get<AimingState>(character)->Pitch);

  auto held = std::ranges::find(_items, character, &HeldItem::Character);
  if (held == _items.end()) held = _items.insert(held, {.Character = character});
  static const int32_t reload = engine::AnimHash("Reload");
  const bool isReloading = IsReloadingWeapon(world, character);
  // The exchange stands first so that the new state is stored in either case. The trigger fires
  // only on the change from false to true, not throughout a reload.
  if (!std::exchange(held->IsReloading, isReloading) && isReloading) animator.SetTrigger(reload);
  const core::UniqueId shown = item ? item->Id() : core::UniqueId();
  // The id is stored even if the item has no visual name, so a model is looked for once per change
  // and not in each update. Resetting the whole record also makes the new model go through
  // attaching.
  if (held->ItemId != shown) {
    world.Destroy(held->Visual);
    *held = {.Character = character, .ItemId = shown};
    const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
    if (base && !base->VisualName().empty())
      held->Visual =
          world.Create(HybridCompanionAssetTemplate{TransformationCopyType::SceneObjectToEntity, base->VisualName()});
  }
  engine::SceneObject* object = held->IsInHand ? nullptr : FindCompanion(world, held->Visual);
  if (object) held->IsInHand = PutInHand(*object, animator.Object());
}

// Gives null while another item is shown or the model has no scene object yet. One that is found
// may not be in the hand yet.
engine::SceneObject* HeldItemVisuals::Find(const engine::World& world, Entity character,
                                           const core::UniqueId& itemId) const {
  const auto held = std::ranges::find(_items, character, &HeldItem::Character);
  return held != _items.end() && held->ItemId == itemId ? FindCompanion(world, held->Visual) : nullptr;
}

void HeldItemVisuals::Clean(engine::World& world) {
  std::erase_if(_items, [&](const HeldItem& held) {
    if (world.Exists(held.Character)) return false;
    // The record holds the model's entity, so the model is destroyed before the record is erased.
    world.Destroy(held.Visual);
    return true;
  });
}

}  // namespace battle
