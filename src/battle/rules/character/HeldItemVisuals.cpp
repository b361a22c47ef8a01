/*
 * Keeps a model of the held item in the right hand of each character's figure. Update compares the
 * item's id with the one in the character's entry and replaces the model's entity when they
 * differ; the model may load later, so repeated calls are what finally puts it in the hand. Find
 * looks a model up by character and item, and Clean drops the entries of characters that no longer
 * exist.
 */
#include "battle/rules/character/HeldItemVisuals.h"

#include <algorithm>

#include "battle/rules/character/CharacterState.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/entity/World.h"
#include "items/components/BaseComponent.h"

namespace battle {

using engine::Entity;

namespace {

constexpr const char* kHand = "Hand_R";
constexpr engine::Vec3 kPlaceInHand = {0, -0.05f, 0};

}  // namespace

const items::Item* FindHeldItem(engine::World& world, Entity character) {
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  if (!session) return nullptr;
  const CharacterState& state = *world.Get<CharacterState>(character);
  // An item that the character works with goes before its equipment. It is known by template, so
  // it comes from the template repository and not from the session's items.
  if (state.ActiveItemTemplateId.IsEmpty()) return session->ItemsManager().Find(state.ActiveEquipmentId);
  return session->GetLoadableRepositoryManager().GetRepository<items::IItemTemplatesRepository>()->TryGetData(
      state.ActiveItemTemplateId);
}

bool PutInHand(engine::SceneObject& model, const engine::SceneObject& figure) {
  engine::SceneObject* hand = figure.FindChild(kHand);
  if (!hand) return false;
  model.SetParent(hand, false);
  model.GetTransform().SetLocalPose(kPlaceInHand, engine::Quat::Euler(90, 0, 0));  // fingers point along the barrel
  return true;
}

void HeldItemVisuals::Update(engine::World& world, Entity character, const engine::SceneObject& figure) {
  const items::Item* item = FindHeldItem(world, character);
  auto held = std::ranges::find(_items, character, &HeldItem::Character);
  if (held == _items.end()) held = _items.insert(held, {.Character = character});
  const core::UniqueId shown = item ? item->Id() : core::UniqueId();
  // Empty hands have the empty id, which a new entry has too, so no model is created for them.
  if (held->ItemId != shown) {
    // The entity must be destroyed before the entry is overwritten, which would lose the handle to
    // it.
    world.Destroy(held->Visual);
    *held = {.Character = character, .ItemId = shown};
    const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
    if (base && !base->VisualName().empty())
      held->Visual =
          world.Create(HybridCompanionAssetTemplate{TransformationCopyType::SceneObjectToEntity, base->VisualName()});
  }
  // Tried on each call until the model is loaded and the figure has the hand bone.
  engine::SceneObject* object = held->IsInHand ? nullptr : FindCompanion(world, held->Visual);
  if (object) held->IsInHand = PutInHand(*object, figure);
}

engine::SceneObject* HeldItemVisuals::Find(const engine::World& world, Entity character,
                                           const core::UniqueId& itemId) const {
  const auto held = std::ranges::find(_items, character, &HeldItem::Character);
  return held != _items.end() && held->ItemId == itemId ? FindCompanion(world, held->Visual) : nullptr;
}

void HeldItemVisuals::Clean(engine::World& world) {
  std::erase_if(_items, [&](const HeldItem& held) {
    if (world.Exists(held.Character)) return false;
    // Erasing the entry alone would leave the model in the world.
    world.Destroy(held.Visual);
    return true;
  });
}

}  // namespace battle
