#include "battle/rules/character/CharacterVisualSystem.h"

#include <algorithm>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterDeadVisualRepresentation.h"
#include "battle/rules/character/CharacterState.h"
#include "battle/rules/character/CharacterVisualRepresentation.h"
#include "battle/rules/character/CharacterWeaponAttachPoints.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/character/ImpactAnimation.h"
#include "battle/rules/locomotion/CharacterMovementSettings.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/animation/ArmsAimingAnimator.h"
#include "battle/stage/animation/CharacterAnimationSettings.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "engine/anim/Animator.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterVisualSystem");

struct IsFigureSetUpTag {
  int32_t clothesVersion = -1;  // of the equipment that the figure wears
};

// A reaction to a hit from before the figure was there is left out.
void SetUpImpactAnimation(engine::World& world, Entity character, const engine::SceneObject& figure) {
  const auto* settings = figure.Find<CharacterAnimationSettings>();
  auto* state = world.Get<ImpactAnimationState>(character);
  if (!settings || !settings->ImpactAnimationSettings() || !state) return;
  state->LastAnimationStartedTick = state->DamageTick;
  world.Add(character, ImpactAnimationSettings{settings->ImpactAnimationSettings()});
}

void SetUpFigure(engine::World& world, Entity character, const engine::SceneObject& figure) {
  AddHitColliders(world, character, figure);
  if (auto* animator = figure.Find<engine::Animator>())
    Utils::LinkAnimatorToEntity(*animator, character, world.Commands(engine::Point::EndSimulation));
  if (const auto* movement = figure.Find<CharacterMovementSettings>()) movement->ApplyTo(world, character);
  SetUpImpactAnimation(world, character, figure);
  const auto* arms = figure.Find<ArmsAimingAnimator>();
  if (const engine::Transform* reference = arms ? arms->AimReference() : nullptr)
    world.Get<AimingState>(character)->AimReferencePointLocal = {
        reference->LocalPosition() * figure.GetTransform().LocalScale(), reference->LocalRotation()};
  if (const auto* looks = figure.Find<CharacterDeadVisualRepresentation>())
    looks->SetIsDeadState(world.Has<IsDeadState>(character));
}

// Figures wear what their players have, as soon as that is known.
void Dress(engine::World& world, Entity character, const engine::SceneObject& figure) {
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  const items::Equipment* equipment =
      session ? session->GetPlayerEquipment(world.Get<net::PlayerId>(character)->Value) : nullptr;
  int32_t& shown = world.Get<IsFigureSetUpTag>(character)->clothesVersion;
  if (!equipment || equipment->Version() == shown) return;
  shown = equipment->Version();
  if (auto* clothes = figure.Find<EquipmentVisualController>()) {
    clothes->SetWhenEmptyHideTillFullyLoaded(true);
    clothes->UpdateFrom(*equipment, false);
  }
}

}  // namespace

void CharacterVisualSystem::Describe(engine::TypeBuilder<CharacterVisualSystem>& t) {
  t.Base<engine::System>();
}
void CharacterVisualSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup");
}

void CharacterVisualSystem::OnCreate() {
  _newFigures = NewQuery().All<IsCharacterTag, HybridCompanionLink>().None<IsFigureSetUpTag>();
  _figures = NewQuery().All<IsCharacterTag, HybridCompanionLink>();
}

void CharacterVisualSystem::SetUpRepresentation(Entity character, const CharacterVisualRepresentation& representation) {
  engine::World& world = GetWorld();
  if (!world.HasPresentation()) {
    representation.DisableRenderers();
    kLog.Info("Character visual representation disabled for player id {PlayerId}",
              world.Get<net::PlayerId>(character)->Value);
  }
  const auto& asset = representation.WeaponAttachPointsAsset();
  if (!asset) return;
  auto known = std::ranges::find(_weaponAttachPoints, asset.Get(), [](const auto& entry) { return entry.first.Get(); });
  if (known == _weaponAttachPoints.end())
    known = _weaponAttachPoints.insert(known, {asset, std::make_shared<CharacterWeaponAttachPointsBlobAsset>(*asset)});
  world.Add(character, CharacterWeaponAttachPoints{known->second});
}

void CharacterVisualSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_newFigures, [&](Entity character) {
    world.Add(character, IsFigureSetUpTag());
    const engine::SceneObject* figure = FindCompanion(world, character);
    if (!figure) return;
    SetUpFigure(world, character, *figure);
    if (const auto* representation = figure->Find<CharacterVisualRepresentation>())
      SetUpRepresentation(character, *representation);
  });
  Each(_figures, [&](Entity character) {
    const engine::SceneObject* figure = FindCompanion(world, character);
    if (figure && world.HasPresentation()) Dress(world, character, *figure);
  });
}

}  // namespace battle
