#include "battle/character/CharacterVisualSystem.h"

#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterState.h"
#include "battle/character/HitColliders.h"
#include "battle/items/ItemEntityComponents.h"
#include "engine/anim/Animator.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BaseComponent.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger _logger = engine::Logger::Get("CharacterVisualSystem");

// It has a figure, or one is on its way.
struct HasFigure {};
struct HasHitColliders {};

}  // namespace

void CharacterVisualSystem::Describe(engine::TypeBuilder<CharacterVisualSystem>& t) {
  t.Base<engine::System>();
}
void CharacterVisualSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client);
}

void CharacterVisualSystem::OnCreate() {
  _newCharacters = NewQuery().All<IsCharacterTag, ItemLink>().None<HasFigure>();
}

void CharacterVisualSystem::OnUpdate() {
  if (GetWorld().Kind() == engine::WorldKind::ThinClient) return;
  Each(_newCharacters, [this](Entity character) { Request(character); });
  _figures.Update(GetWorld());
  for (const EntityVisuals::Visual& figure : _figures.All()) {
    engine::SceneObject* object = figure.Object.Get();
    if (object && !GetWorld().Has<HasHitColliders>(figure.Entity)) Complete(figure.Entity, *object);
    auto* animator = object ? object->Find<engine::Animator>() : nullptr;
    if (!animator) continue;
    AnimateMovement(*animator, GetWorld(), figure.Entity);
    _heldItems.Update(GetWorld(), figure.Entity, *animator);
  }
  _heldItems.Clean(GetWorld());
}

void CharacterVisualSystem::Request(Entity character) {
  GetWorld().Add(character, HasFigure());
  const items::ItemPtr item = GetWorld().Get<ItemLink>(character)->Item;
  const auto* base = item->GetComponent<items::BaseComponent>();
  if (!base || base->VisualName().empty())
    return _logger.Error("A character has no figure (ItemTemplateId={ItemTemplateId})", item->TemplateId());
  _figures.Show(character, base->VisualName());
}

void CharacterVisualSystem::Complete(Entity character, engine::SceneObject& figure) {
  GetWorld().Add(character, HasHitColliders());
  AddHitColliders(GetWorld(), character, figure);
  if (GetWorld().IsServer()) figure.SetHeadless(true);
}

}  // namespace battle
