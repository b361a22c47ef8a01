/*
 * Outlines objects by moving their visuals to special render layers, with an effect on top where
 * the settings ask for it. Each update first restores entities that have lost their
 * HighlightedObject, then goes through what is inside each character's trigger zone, and at last
 * restores what has left a zone. The HighlightState on an entity is the shared record: it exists
 * exactly while the outline is on, EnableHighlighting adds it and DisableHighlighting removes it.
 * Two global shader properties carry the character's position and the range.
 */
#include "battle/rules/control/InteractiveObjectHighlightActivationSystem.h"

#include "battle/rules/ragdoll/CharacterRagdollController.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/world/HighlightedObject.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/effects/BoundsPoint.h"
#include "battle/stage/effects/IVisualFxManager.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/InteractiveObjectVisualController.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/render/Material.h"
#include "engine/scene/Project.h"
#include "engine/scene/Transform.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;
using engine::SceneObject;
using HighlightType = HighlightedObject::HighlightType;

namespace {

// On outlined objects: what to restore when the outline ends. Outlives the object, because its visual may be used
// again.
struct HighlightState {
  // Lets the _gone query find entities that still carry this state but no HighlightedObject any
  // more.
  static constexpr bool kIsCleanup = true;
  // Can be null by the time the outline ends, so it is checked before the layer is restored.
  engine::Ref<SceneObject> Visual;
  // The layer of the visual's root object just before the outline began.
  int DefaultLayer = 0;
  int HighlightLayer = 0;
  // Stays null when no effect was spawned.
  core::Handle HighlightEffectHandle;
};

// Where to attach the effect: Offset is relative to Parent, and zero puts the effect at the
// parent's origin.
struct EffectPlace {
  SceneObject& Parent;
  engine::Vec3 Offset;
};

// Tries the places in a fixed order: the visual's own anchor, the chest of clothes, the middle of
// the upper face of the bounds, and finally the visual's origin. Clothes without a chest transform
// go straight to the origin, whatever their bounds are.
EffectPlace GetEffectPlace(const engine::World& world, Entity entity, SceneObject& visual) {
  const auto* controller = visual.Find<InteractiveObjectVisualController>();
  // The pivot's position is in world space, but the offset counts from the visual. For an
  // unrotated visual at (10, 0, 0) and a pivot at (10, 2, 0) the offset is (0, 2, 0).
  if (const engine::Transform* pivot = controller ? controller->HighlightAnchorPivot() : nullptr)
    return {visual, engine::InverseTransformPoint(visual.GetTransform().WorldPose(), pivot->Position())};
  if (const auto* clothes = visual.Find<EquipmentVisualController>()) {
    engine::Transform* chest = clothes->GetAttachTransformForSlotType(items::EquipmentSlotType::AssaultVest);
    return {chest ? chest->Object() : visual, {}};
  }
  const auto* matrix = world.Get<engine::WorldMatrix>(entity);
  const auto* bounds = world.Get<LocalRenderBounds>(entity);
  if (!matrix || !bounds) return {visual, {}};
  return {visual, BoundsUtils::GetLocalCenterPointOnUpFace(matrix->value, bounds->Value)};
}

}  // namespace

void InteractiveObjectHighlightActivationSystem::Describe(
    engine::TypeBuilder<InteractiveObjectHighlightActivationSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void InteractiveObjectHighlightActivationSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::GlobalGameTime>();
}
void InteractiveObjectHighlightActivationSystem::InjectFrom(engine::Scope& scope) {
  // May be null; the outlines then work without effects.
  _visualFxManager = scope.TryGet<IVisualFxManager>();
  _highlightSystemSettings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().HighlightSystemSettings;
  // Makes the next update prepare the effects again, now with the manager of this scope.
  _effectsInitialized = false;
}

void InteractiveObjectHighlightActivationSystem::OnCreate() {
  _characters = NewQuery()
                    .All<CharacterBase, CharacterAttributesState, engine::Position>()
                    .All<TriggerZone, engine::DynamicList<InsideTriggerZone>>();
  _leaveEvents = NewQuery().All<LeaveTriggerZoneEvent>();
  _gone = NewQuery().All<HighlightState>().None<HighlightedObject>();
  _highlightAvailableLayer = engine::FindLayer("OutlineDefault");
  _highlightTargetLayer = engine::FindLayer("OutlineXray");
  _highlightTargetLayerNoStroke = engine::FindLayer("OutlineXray_NoStroke");
  _photoStudioLayer = engine::FindLayer("PhotoStudio");
  _endDistanceParameterId = engine::PropertyId("_EndDistance");
  _playerPositionParameterId = engine::PropertyId("_PlayerPosition");
  // Needed because later updates write the property only when the distance changes. A character
  // whose distance equals the initial _renderDistance of 1 would otherwise never set it.
  engine::GlobalProperties().SetFloat(_endDistanceParameterId, _renderDistance);
}

void InteractiveObjectHighlightActivationSystem::OnUpdate() {
  engine::World& world = GetWorld();
  if (!std::exchange(_effectsInitialized, true)) PrepareEffects();
  // UpdateEntityInTrigger returns early for entities without HighlightedObject, so their outline
  // has to be ended here.
  Each(_gone, [this](Entity entity) { DisableHighlighting(entity); });
  Each(_characters, [this](Entity character) { UpdatePositionAndEntitiesInTrigger(character); });
  Each(_leaveEvents, [&](Entity event) {
    const auto& left = *world.Get<LeaveTriggerZoneEvent>(event);
    // Other trigger zones send these events too; only the zone of a character controls outlines.
    if (world.Has<CharacterBase>(left.TriggerZone)) DisableHighlighting(left.GoneEntity);
  });
}

void InteractiveObjectHighlightActivationSystem::PrepareEffects() {
  if (!_visualFxManager) return;
  for (const std::string& name :
       {_highlightSystemSettings->BaseHighlightEffectName, _highlightSystemSettings->SpecialHighlightEffectName})
    if (!name.empty()) _visualFxManager->Prepare(name);
}

void InteractiveObjectHighlightActivationSystem::UpdatePositionAndEntitiesInTrigger(Entity character) {
  engine::World& world = GetWorld();
  const float distance = world.Get<CharacterAttributesState>(character)->InteractiveObjectHighlightDistance;
  TriggerZone& zone = *world.Get<TriggerZone>(character);
  // The zone follows the attribute, and is written only on a change. A distance of 5 gives a box
  // from (-5, -5, -5) to (5, 5, 5).
  if (zone.TriggerRadius != distance) {
    zone.TriggerRadius = distance;
    zone.OverlapBox = {engine::Vec3::One() * -distance, engine::Vec3::One() * distance};
  }
  // A distance of 0 shrinks the zone but leaves the last positive range in the shader.
  if (distance > 0 && distance != _renderDistance) {
    _renderDistance = distance;
    engine::GlobalProperties().SetFloat(_endDistanceParameterId, distance);
  }
  const engine::Vec3 position = world.Get<engine::Position>(character)->value;
  // The property is global: if several characters match, the last one visited determines it.
  engine::GlobalProperties().SetVector(_playerPositionParameterId, {position.x, position.y, position.z, 0});
  const auto& inside = *world.Get<engine::DynamicList<InsideTriggerZone>>(character);
  const bool isDead = world.Has<IsDeadTag>(character);  // nothing is of use any more
  for (int i = 0; i < inside.Count(); ++i)
    isDead ? DisableHighlighting(inside[i].Entity) : UpdateEntityInTrigger(inside[i].Entity);
}

// Decides anew on each update whether an entity in the zone gets, keeps, changes or loses its
// outline, so changes of its settings take effect while the player stands next to it.
void InteractiveObjectHighlightActivationSystem::UpdateEntityInTrigger(Entity entity) {
  engine::World& world = GetWorld();
  const auto* settings = world.Get<HighlightedObject>(entity);
  SceneObject* visual = settings ? FindCompanion(world, entity) : nullptr;
  if (!visual) return;
  const auto* object = world.Get<InteractiveObject>(entity);
  // Checked before the existing state, so an object that becomes disabled or excluded while it is
  // outlined loses the outline at once.
  if (settings->Type == HighlightType::None || world.Has<HighlightExclude>(entity) || (object && object->IsDisabled))
    return DisableHighlighting(entity);
  const int layer = GetHighlightLayer(entity);
  if (auto* state = world.Get<HighlightState>(entity)) {
    // Only the layer changes here, for instance when the object becomes a target. The remembered
    // default layer and the effect stay as they were.
    if (state->HighlightLayer != layer) SetLayer(*visual, state->HighlightLayer = layer);
    return;
  }
  // Living characters are left out, but their bodies can be outlined after death. A delay that
  // hasn't run out only postpones the outline, because the next update asks again. Neither
  // condition ends an outline that is already on.
  const bool isAlive = world.Has<CharacterBase>(entity) && !world.Has<IsDeadTag>(entity);
  const auto* delay = world.Get<HighlightDelay>(entity);
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  if (isAlive || (delay && time.DurationSinceTick(delay->Tick) < delay->Delay)) return;
  EnableHighlighting(entity, layer, *visual);
}

// An object that is no target and supports no stroke gets layer 0. It has no outline layer then,
// but still gets a HighlightState and perhaps an effect.
int InteractiveObjectHighlightActivationSystem::GetHighlightLayer(Entity entity) const {
  const HighlightedObject& settings = *GetWorld().Get<HighlightedObject>(entity);
  if (settings.Type == HighlightType::Target)
    return settings.SupportStroke ? _highlightTargetLayer : _highlightTargetLayerNoStroke;
  return settings.SupportStroke ? _highlightAvailableLayer : 0;
}

void InteractiveObjectHighlightActivationSystem::SetLayer(SceneObject& visual, int layer) const {
  engine::SetLayerRecursively(visual, layer, _photoStudioLayer);
  if (layer == 0) return;
  // Has to follow the recursive change, which would otherwise undo the exception for severed body
  // parts.
  if (const auto* body = visual.Find<CharacterRagdollController>()) body->DisableHighlightForDismemberedBodyParts();
}

void InteractiveObjectHighlightActivationSystem::EnableHighlighting(Entity entity, int highlightLayer,
                                                                    SceneObject& visual) {
  engine::World& world = GetWorld();
  // The default layer must be read before SetLayer overwrites it; otherwise ending the outline
  // would restore the outline's own layer.
  HighlightState state{.Visual = &visual, .DefaultLayer = visual.Layer(), .HighlightLayer = highlightLayer};
  SetLayer(visual, highlightLayer);
  const HighlightedObject& settings = *world.Get<HighlightedObject>(entity);
  const std::string& effect = settings.EffectType == EffectHighlightType::Special
                                  ? _highlightSystemSettings->SpecialHighlightEffectName
                                  : _highlightSystemSettings->BaseHighlightEffectName;
  if (settings.SupportEffectHighlight && _visualFxManager) {
    const EffectPlace place = GetEffectPlace(world, entity, visual);
    state.HighlightEffectHandle = _visualFxManager->Spawn(effect, place.Parent, {place.Offset, {}});
  }
  // From now on UpdateEntityInTrigger takes the entity as outlined and doesn't spawn a second
  // effect.
  world.Add(entity, std::move(state));
}

// Does nothing for an entity without a state, so callers needn't know whether it is outlined, and
// repeated calls have no effect.
void InteractiveObjectHighlightActivationSystem::DisableHighlighting(Entity entity) {
  const auto* known = GetWorld().Get<HighlightState>(entity);
  if (!known) return;
  // Copied because Remove ends the component that `known` points to.
  const HighlightState state = *known;
  GetWorld().Remove<HighlightState>(entity);
  // If the visual is gone, only the layer is skipped; the effect below is still destroyed.
  if (SceneObject* visual = state.Visual.Get()) SetLayer(*visual, state.DefaultLayer);
  if (_visualFxManager && state.HighlightEffectHandle != core::Handle::Null)
    _visualFxManager->Destroy(state.HighlightEffectHandle);
}

}  // namespace battle
