/*
 * Ties each character to the scene figure that stands for it, in two passes per update. The first
 * meets a character once, when its companion link appears: it copies what the figure's components
 * hold, such as hit colliders and the surface material, onto the entity and sets up the figure's
 * parts from the entity's data. The second runs where there is a presentation and keeps the
 * clothes in step with the player's equipment. CharacterFigureState joins the two: its absence
 * selects a character for the first pass, and the second keeps its progress in it.
 */
#include "battle/rules/character/CharacterVisualSystem.h"

#include <algorithm>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterDeadVisualRepresentation.h"
#include "battle/rules/character/CharacterScriptableLodGroup.h"
#include "battle/rules/character/CharacterVisualRepresentation.h"
#include "battle/rules/character/CharacterWeaponAttachPoints.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/character/ImpactAnimation.h"
#include "battle/rules/damage/DamagedPartsController.h"
#include "battle/rules/locomotion/CharacterMovementSettings.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/animation/ArmsAimingAnimator.h"
#include "battle/stage/animation/CharacterAnimationSettings.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "battle/stage/sound/SpeedCalculator.h"
#include "battle/stage/visuals/CharacterMultitoolPresentationController.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/anim/Animator.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributeData.h"
#include "items/attributes/AttributeId.h"
#include "items/equipment/Equipment.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterVisualSystem");

// On characters with a figure.
struct CharacterFigureState {
  // -1 until the first dressing, so the first equipment counts as a change.
  int32_t ClothesVersion = -1;  // of the equipment that the figure wears
  float HiddenFor = 0;          // seconds
  // Dress doesn't set it back once it is true, so a later change of clothes doesn't start the wait
  // again.
  bool IsShown = false;
};

// Returns the highest speed of a healthy character without a load, in metres a second.
float GetHighestSpeed(engine::World& world, Entity character) {
  constexpr auto kSprint = static_cast<int32_t>(items::AttributeId::Sprint_MoveSpeed);
  const auto* poses = world.Get<LocomotionPoseSettings>(character);
  const auto* settings = world.Get<CharacterSettings>(character);
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  // Missing poses, settings or session give 0 without a log entry.
  if (!poses || !settings || !session) return 0;
  float speed = 0;
  // Free and strafing movement of each pose compete for one maximum, so the order of the poses
  // doesn't matter.
  for (const auto& pose : poses->Poses) speed = std::max({speed, pose.FreeData.MoveSpeed, pose.StrafeData.MoveSpeed});
  const auto* attributes = session->GetLoadableRepositoryManager().GetRepository<items::IAttributeDataRepository>();
  const items::AttributeData* sprint = attributes ? attributes->TryGetData(kSprint) : nullptr;
  if (!sprint) kLog.Error("Can't find attribute value {AttributeId}", kSprint);
  // Without the sprint attribute the factor is 1. With 4 as the fastest pose, a sprint base value
  // of 1.5 and a modifier of 1.1, the result is 4 * 1.5 * 1.1 = 6.6.
  return speed * (sprint ? sprint->FloatBaseValue : 1) * settings->Value.GetMaximumSpeedModifier();
}

// Prepares the reactions to hits. Hits from before the figure existed get none.
void SetUpImpactAnimation(engine::World& world, Entity character, const engine::SceneObject& figure) {
  const auto* settings = figure.Find<CharacterAnimationSettings>();
  auto* state = world.Get<ImpactAnimationState>(character);
  if (!settings || !settings->ImpactAnimationSettings() || !state) return;
  // With both ticks equal, the latest damage counts as already animated.
  state->LastAnimationStartedTick = state->DamageTick;
  world.Add(character, ImpactAnimationSettings{settings->ImpactAnimationSettings()});
}

// Runs once for a character. Apart from the hit colliders, each step depends on a component that
// the figure may lack, and is then skipped.
void SetUpFigure(engine::World& world, Entity character, const engine::SceneObject& figure) {
  AddHitColliders(world, character, figure);
  if (auto* animator = figure.Find<engine::Animator>())
    Utils::LinkAnimatorToEntity(*animator, character, world.Commands(engine::Point::EndSimulation));
  // Stays ahead of the call of GetHighestSpeed below, which reads movement settings of the same
  // character.
  if (const auto* movement = figure.Find<CharacterMovementSettings>()) movement->ApplyTo(world, character);
  SetUpImpactAnimation(world, character, figure);
  const auto* arms = figure.Find<ArmsAimingAnimator>();
  // A figure with an aim reference needs a character that already has an AimingState, because the
  // pointer is used without a check.
  if (const engine::Transform* reference = arms ? arms->AimReference() : nullptr)
    world.Get<AimingState>(character)->AimReferencePointLocal = {
        // The local position leaves out the figure's own scale, so it is multiplied in: a height
        // of 1.6 on a figure scaled by 1.1 becomes 1.76. The rotation is taken as it is.
        reference->LocalPosition() * figure.GetTransform().LocalScale(), reference->LocalRotation()};
  if (const auto* surface = figure.Find<SurfaceMaterialAuthoring>()) world.Add(character, surface->Material());
  if (auto* speed = figure.Find<SpeedCalculator>()) speed->SetMaxSpeed(GetHighestSpeed(world, character));
  if (auto* tool = figure.Find<CharacterMultitoolPresentationController>()) tool->SetEnabled(false);
  // The simulation on the server needs the joint types in the character's BodyPartsList. The
  // controller's data is initialized before it is asked for them.
  if (auto* parts = figure.Find<DamagedPartsController>(); parts && world.IsServer()) {
    parts->InitializeOnlyData();
    for (BodyPart& part : *world.Get<BodyPartsList>(character))
      part.SupportedJointTypes = parts->GetJointTypes(part.Id);
  }
  // A character can already be dead when its figure appears, so the look is set from the present
  // state instead of at the moment of death.
  if (const auto* looks = figure.Find<CharacterDeadVisualRepresentation>())
    looks->SetIsDeadState(world.Has<IsDeadState>(character));
}

// Dresses the figure in its player's equipment, and hides it until the clothes are loaded.
void Dress(engine::World& world, Entity character, const engine::SceneObject& figure) {
  auto* clothes = figure.Find<EquipmentVisualController>();
  if (!clothes) return;
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  const items::Equipment* equipment =
      session ? session->GetPlayerEquipment(world.Get<net::PlayerId>(character)->Value) : nullptr;
  auto& state = *world.Get<CharacterFigureState>(character);
  // Equal versions skip the costly part, as this runs in each update. From -1 to version 7
  // UpdateFrom gets false, for a first dressing; from 7 to 8 it gets true. Without equipment the
  // worn version stays, and the next update tries again.
  if (equipment && state.ClothesVersion != equipment->Version()) {
    clothes->SetWhenEmptyHideTillFullyLoaded(true);
    clothes->UpdateFrom(*equipment, state.ClothesVersion != -1);
    if (auto* parts = figure.Find<DamagedPartsController>()) parts->RenewParts(*equipment);
    // Written after UpdateFrom, which needs the old value to tell a first dressing from a change.
    state.ClothesVersion = equipment->Version();
  }
  if (state.IsShown) return;
  constexpr float kLongestWait = 10;  // seconds: an enemy without clothes is fairer than one that can't be seen
  state.HiddenFor += world.Time().delta;
  // Loaded clothes count only when there is equipment; without it the figure waits out the limit.
  // At 0.02 seconds an update, that is about 500 updates.
  state.IsShown = (equipment && clothes->IsAssetsLoaded()) || state.HiddenFor > kLongestWait;
  // Also reached in the update in which IsShown turns true: that call reveals the figure, and
  // later updates return before it.
  if (auto* lodGroup = figure.Find<CharacterScriptableLodGroup>()) lodGroup->SetHidden(!state.IsShown);
}

}  // namespace

void CharacterVisualSystem::Describe(engine::TypeBuilder<CharacterVisualSystem>& t) {
  t.Base<engine::System>();
}
void CharacterVisualSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup");
}

void CharacterVisualSystem::OnCreate() {
  // The state serves as a mark: once OnUpdate has added it, the character drops out of this query
  // and isn't set up twice.
  _newFigures = NewQuery().All<IsCharacterTag, HybridCompanionLink>().None<CharacterFigureState>();
  _figures = NewQuery().All<IsCharacterTag, HybridCompanionLink>();
}

void CharacterVisualSystem::SetUpRepresentation(Entity character, const CharacterVisualRepresentation& representation) {
  engine::World& world = GetWorld();
  // Only the drawing stops here. The attach points below are still handed over, since worlds
  // without a presentation use them too.
  if (!world.HasPresentation()) {
    representation.DisableRenderers();
    kLog.Info("Character visual representation disabled for player id {PlayerId}",
              world.Get<net::PlayerId>(character)->Value);
  }
  const auto& asset = representation.WeaponAttachPointsAsset();
  if (!asset) return;
  // Compares the assets by address, so characters with the same asset get one converted table
  // instead of converting it again.
  auto known = std::ranges::find(_weaponAttachPoints, asset.Get(), [](const auto& entry) { return entry.first.Get(); });
  // The insertion invalidates the old end iterator, so `known` takes the returned one, which
  // points to the new entry.
  if (known == _weaponAttachPoints.end())
    known = _weaponAttachPoints.insert(known, {asset, std::make_shared<CharacterWeaponAttachPointsBlobAsset>(*asset)});
  world.Add(character, CharacterWeaponAttachPoints{known->second});
}

void CharacterVisualSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_newFigures, [&](Entity character) {
    // Added before the figure is looked up, so a character without one is marked as well and isn't
    // set up in a later update.
    world.Add(character, CharacterFigureState());
    const engine::SceneObject* figure = FindCompanion(world, character);
    if (!figure) return;
    SetUpFigure(world, character, *figure);
    if (const auto* representation = figure->Find<CharacterVisualRepresentation>())
      SetUpRepresentation(character, *representation);
  });
  // Has to follow the first pass: Dress uses the CharacterFigureState without a check, and new
  // characters get theirs above.
  Each(_figures, [&](Entity character) {
    const engine::SceneObject* figure = FindCompanion(world, character);
    if (figure && world.HasPresentation()) Dress(world, character, *figure);
  });
}

}  // namespace battle
