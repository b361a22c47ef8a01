/*
 * Gives entities their scene objects and removes those objects when the entities end. A request
 * component matches a query until LoadedStateTag marks it handled; AttachCompanionToEntity then
 * stores the cleanup state and links the object. Requests by address pass through LoadingState
 * first, and may wait under ReuseVisualTag for a visual that another entity shows.
 * _visualInstances holds the reusable visuals by id, with a busy flag that attaching, unlinking
 * and cleanup must keep in step. The second system moves linked companions to the world matrices
 * of their entities.
 */
#include "battle/stage/scene/HybridCompanionSystem.h"

#include "battle/stage/scene/NetworkAuthoring.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Clock.h"
#include "engine/bridge/TransformCopy.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Matrix.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

namespace {

// Shared by the systems of all worlds. RegisterConfigVars must have set both before
// UpdateAssetCompanions meets a loading entity, as it dereferences them without a check.
core::ConfigVar* _maxTimeOnInstantiate;
core::ConfigVar* _maxInstantiationPerUpdate;

// Stays when the entity is destroyed, to remove the companion.
struct HybridCompanionSystemState {
  // LoadedStateTag has no such mark and goes with the entity, so a state without the tag is how
  // the _ended query recognizes a destroyed entity.
  static constexpr bool kIsCleanup = true;
  engine::Ref<engine::SceneObject> Companion;
  UniqueId ReusableVisualId;  // empty: no other entity can reuse the companion
  bool DontDestroy = false;
};

// On entities whose request was handled, with or without a companion.
struct LoadedStateTag {};
// Marks a request by address whose load has begun. The _requested query excludes it, so the same
// request doesn't start another load in the next update.
struct LoadingState {
  engine::AssetHandle<engine::Template> Asset;
};
// On entities that wait for a visual that another entity still shows.
struct ReuseVisualTag {};

}  // namespace

void HybridCompanionSystem::Describe(engine::TypeBuilder<HybridCompanionSystem>& t) {
  t.Base<engine::System>();
}
void HybridCompanionSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").ByHand();
}

void HybridCompanionSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_maxTimeOnInstantiate, {"hybrid_companion.max_time_on_instantiate_ms", "1.5",
                                                 "How much we can spend instantiating objects during single update"});
  vars.RegisterConfigVar(_maxInstantiationPerUpdate, {"hybrid_companion.max_instantiate_per_update", "5",
                                                      "How many instances we can create during single update"});
}

void HybridCompanionSystem::OnCreate() {
  const engine::World& world = GetWorld();
  _logger = engine::Logger::Get(world.Name() + ".HybridCompanionSystem");
  _rootContainer = &engine::CreateObject("HybridCompanionContainer_" + world.Name());
  // A world without presentation still gets its companions, below a headless container.
  _rootContainer->SetHeadless(!world.HasPresentation());

  // Excluding LoadedStateTag makes a request run once, whether it succeeds or fails. Taking the
  // tag off again is how UpdateReusableCompanions has a request repeated.
  _simple = NewQuery().All<HybridCompanion>().None<LoadedStateTag>();
  _templates = NewQuery().All<HybridCompanionTemplate>().None<LoadedStateTag>();
  _duplicates = NewQuery().All<HybridCompanionDuplicateSceneObject>().None<LoadedStateTag>();
  _requested = NewQuery().All<HybridCompanionAssetTemplate>().None<LoadedStateTag, LoadingState>();
  _loading = NewQuery().All<HybridCompanionAssetTemplate, LoadingState>();
  _waiting = NewQuery().All<HybridCompanionAssetTemplate, HybridCompanionReusable, ReuseVisualTag>();
  // Must match on the missing tag: AttachCompanionToEntity adds the tag before the state, so a
  // living entity with a companion doesn't look ended.
  _ended = NewQuery().All<HybridCompanionSystemState>().None<LoadedStateTag>();
  _borrowers = NewQuery().All<HybridCompanionLink, HybridCompanionUnsafeLink>();
}

void HybridCompanionSystem::OnDestroy() {
  engine::Destroy(_rootContainer.Get());
  // Reusable visuals may hang outside of the container, such as a weapon in the hands of a figure.
  for (const auto& [id, visual] : _visualInstances) engine::Destroy(visual.Object.Get());
}

// Cleanup comes after the reuse step, so a visual freed in this update goes to a waiting entity in
// the next one at the earliest. Borrowed links are checked last, when the companions of ended
// entities are already gone.
void HybridCompanionSystem::OnUpdate() {
  UpdateSimpleCompanions();
  UpdateTemplateCompanions();
  UpdateSceneDuplicateCompanions();
  UpdateAssetCompanions();
  UpdateReusableCompanions();
  UpdateCompanionsCleanUp();
  UpdateUnsafeCompanionLinks();
}

// --- Creating companions

void HybridCompanionSystem::UpdateSimpleCompanions() {
  Each(_simple, [this](Entity entity) {
    AttachCompanionToEntity(entity, &engine::CreateObject("HybridCompanion", _rootContainer.Get()),
                            GetWorld().Get<HybridCompanion>(entity)->TransformCopyTo);
  });
}

void HybridCompanionSystem::UpdateTemplateCompanions() {
  Each(_templates, [this](Entity entity) {
    const HybridCompanionTemplate request = *GetWorld().Get<HybridCompanionTemplate>(entity);
    // An empty template gives a null companion, which AttachCompanionToEntity turns into
    // HybridCompanionFailedTag instead of a retry.
    engine::SceneObject* companion =
        request.Template ? Instantiate(request.Template, _rootContainer.Get(), engine::Place::World) : nullptr;
    AttachCompanionToEntity(entity, companion, request.TransformCopyTo);
  });
}

void HybridCompanionSystem::UpdateSceneDuplicateCompanions() {
  Each(_duplicates, [this](Entity entity) {
    const auto request = *GetWorld().Get<HybridCompanionDuplicateSceneObject>(entity);
    engine::SceneObject* source = request.SourceObject.Get();
    // The source may have been destroyed since the conversion; the request then ends as failed.
    if (!source) return AttachCompanionToEntity(entity, nullptr, request.TransformCopyTo);
    engine::SceneObject* clone =
        engine::Instantiate(*source, _rootContainer.Get(), engine::Place::World, [](engine::SceneObject& copy) {
          // The copy mustn't be converted to an entity of its own.
          if (auto* conversion = copy.Find<ConvertToClientServerEntityExtended>())
            conversion->ConversionTarget = ConvertToClientServerEntityExtended::ConversionTargetType::None;
        });
    // Set explicitly in both directions, because the source is switched off below: a second entity
    // that duplicates the same source would otherwise get a copy of an inactive object.
    if (clone) clone->SetActive(!request.DisableClone);
    AttachCompanionToEntity(entity, clone, request.TransformCopyTo);
    // Hides the original so that it doesn't show beside its copy. This happens even if the copy
    // couldn't be made.
    source->SetActive(false);
  });
}

void HybridCompanionSystem::UpdateAssetCompanions() {
  engine::World& world = GetWorld();
  Each(_requested, [&](Entity entity) {
    const std::string& address = world.Get<HybridCompanionAssetTemplate>(entity)->AssetAddress;
    world.Add(entity, LoadingState{engine::Load<engine::Template>(address)});
  });

  // Starts after the load requests above, so the time limit covers the loop below and not the
  // calls to Load.
  const engine::Stopwatch instantiationTimer;
  int32_t count = 0;
  bool stop = false;
  Each(_loading, [&](Entity entity) {
    // Both limits are tested before an entity is handled, so a slow instantiation overshoots
    // rather than being cut off. With the defaults of 5 and 1.5 ms, a first companion that takes 4
    // ms is finished and the rest keep their LoadingState until the next update.
    stop = stop || count >= _maxInstantiationPerUpdate->IntValue() ||
           instantiationTimer.Milliseconds() > _maxTimeOnInstantiate->FloatValue();
    if (stop) return;
    const auto* reusable = world.Get<HybridCompanionReusable>(entity);
    VisualInstance* visual = reusable ? FindVisual(reusable->ReusableVisualId) : nullptr;
    const engine::AssetHandle<engine::Template>& asset = world.Get<LoadingState>(entity)->Asset;
    // An existing visual with the requested id is used without waiting for this entity's own load.
    if (!visual && !asset.IsDone()) return;
    if (visual) {
      InitializeReusableCompanion(entity, *visual);
    } else if (asset.IsSucceeded()) {
      InitializeCompanion(entity, asset.Result());
      // Reused visuals and failed loads don't count towards the limit of instances, though the
      // time they take counts towards the time limit.
      ++count;
    } else {
      _logger.Error("Can't load the companion's asset (AssetAddress={AssetAddress})",
                    world.Get<HybridCompanionAssetTemplate>(entity)->AssetAddress);
      world.Add(entity, HybridCompanionFailedTag());
    }
    // Added on all three paths. After a failed load it keeps _requested from asking for the same
    // address in every update; for a busy visual it holds the request still while ReuseVisualTag
    // waits.
    world.Add(entity, LoadedStateTag());
    world.Remove<LoadingState>(entity);
  });
}

void HybridCompanionSystem::InitializeCompanion(Entity entity, const engine::AssetRef<engine::Template>& asset) {
  engine::SceneObject* companion = Instantiate(asset, _rootContainer.Get(), engine::Place::World);
  const auto* reusable = GetWorld().Get<HybridCompanionReusable>(entity);
  const UniqueId visualId = reusable ? reusable->ReusableVisualId : UniqueId();
  // Registered as busy at once. If two entities with the same id are loaded in one update, the
  // first creates the visual and the second finds it here and waits, or takes it over. The
  // assignment also replaces an old entry whose object was destroyed.
  if (!visualId.IsEmpty()) _visualInstances[visualId] = {companion, true};
  AttachCompanionToEntity(entity, companion, GetWorld().Get<HybridCompanionAssetTemplate>(entity)->TransformCopyTo,
                          visualId);
}

// Common end of the requests that create or reuse an object. A null companion leaves the entity
// with the loaded and failed tags but no state, so cleanup has nothing to do for it. The visual id
// stays empty unless the companion is reusable.
void HybridCompanionSystem::AttachCompanionToEntity(Entity entity, engine::SceneObject* companion,
                                                    TransformationCopyType copyType, const UniqueId& visualId) {
  engine::World& world = GetWorld();
  world.Add(entity, LoadedStateTag());
  if (!companion) {
    world.Add(entity, HybridCompanionFailedTag());
    return;
  }
  // From here on the companion belongs to this entity: when the entity ends,
  // UpdateCompanionsCleanUp destroys it unless DontDestroy is set.
  world.Add(entity, HybridCompanionSystemState{companion, visualId});
  // At once, as the ragdoll of a body that this client sees for the first time starts from its figure.
  if (copyType == TransformationCopyType::EntityToSceneObject && world.Has<engine::Position>(entity))
    companion->GetTransform().SetPose(PoseOf(world, entity));
  LinkCompanion(entity, *companion, copyType, world);
}

bool HybridCompanionSystem::IsAssetLoaded(std::string_view address) {
  return engine::AssetService::Current().IsLoaded(address, engine::Template::StaticType());
}

// --- Reusing visuals

HybridCompanionSystem::VisualInstance* HybridCompanionSystem::FindVisual(const UniqueId& visualId) {
  const auto found = _visualInstances.find(visualId);
  // An entry can outlive its object, so both are checked. The pointer leads into the map, where
  // adding other visuals doesn't move it; erasing this id makes it invalid.
  return found != _visualInstances.end() && found->second.Object ? &found->second : nullptr;
}

engine::SceneObject* HybridCompanionSystem::FindReusableVisual(const UniqueId& visualId) {
  const VisualInstance* visual = FindVisual(visualId);
  return visual ? visual->Object.Get() : nullptr;
}

// A free visual is attached at once. A busy one is taken by force if the request asks for that and
// names the owner; otherwise the entity gets ReuseVisualTag and UpdateReusableCompanions tries
// again.
void HybridCompanionSystem::InitializeReusableCompanion(Entity entity, VisualInstance& visual) {
  const HybridCompanionReusable& request = *GetWorld().Get<HybridCompanionReusable>(entity);
  if (visual.IsBusy && (!request.ForceUnlinkFromOwner || !request.VisualOwner)) {
    GetWorld().Add(entity, ReuseVisualTag());
    _logger.Trace("Hybrid companion is busy by another entity (VisualId={VisualId})", request.ReusableVisualId);
    return;
  }
  // The owner must lose its state before the new entity gets one, or both would destroy the same
  // object at their end.
  if (visual.IsBusy) UnlinkHybridCompanion(request.VisualOwner);
  visual.IsBusy = false;
  ReuseVisual(entity, visual);
}

void HybridCompanionSystem::UpdateReusableCompanions() {
  Each(_waiting, [this](Entity entity) {
    const UniqueId visualId = GetWorld().Get<HybridCompanionReusable>(entity)->ReusableVisualId;
    VisualInstance* visual = FindVisual(visualId);
    // If two entities wait for one visual, the first makes it busy again through ReuseVisual, and
    // the second stops here and keeps waiting.
    if (visual && visual->IsBusy) return;
    // The wait ends before the outcome is known: the entity either goes on to ReuseVisual or
    // starts its request over.
    GetWorld().Remove<ReuseVisualTag>(entity);
    if (visual) return ReuseVisual(entity, *visual);
    // The visual was destroyed with its former entity: the request is handled again, and loads a new one.
    GetWorld().Remove<LoadedStateTag>(entity);
    _logger.Trace("Can't find reusable hybrid companion instance (ReusableVisualId={VisualId})", visualId);
  });
}

// Expects a visual that no entity uses, which both callers ensure. If the asset at
// ReusableAssetAddress isn't loaded, the visual stays free for others.
void HybridCompanionSystem::ReuseVisual(Entity entity, VisualInstance& visual) {
  const HybridCompanionReusable& request = *GetWorld().Get<HybridCompanionReusable>(entity);
  if (!IsAssetLoaded(request.ReusableAssetAddress))
    return _logger.Error("Can't find reusable asset (ReusableVisualId={VisualId};AssetAddress={AssetAddress})",
                         request.ReusableVisualId, request.ReusableAssetAddress);
  visual.IsBusy = true;
  AttachCompanionToEntity(entity, visual.Object.Get(),
                          GetWorld().Get<HybridCompanionAssetTemplate>(entity)->TransformCopyTo,
                          request.ReusableVisualId);
  _logger.Trace("Reusable companion was reused successfully (ReusableVisualId={VisualId})", request.ReusableVisualId);
}

// Takes the companion from its owner, which lives on and no longer destroys the companion.
void HybridCompanionSystem::UnlinkHybridCompanion(Entity owner) {
  engine::World& world = GetWorld();
  if (!world.Has<HybridCompanionSystemState>(owner)) return _logger.Error("Entity is not hybrid companion");
  // Overwrites the state with an empty one instead of removing it. At the owner's end cleanup then
  // finds no companion and an empty id, and leaves the visual to its new user. The owner's
  // LoadedStateTag stays, so it doesn't request another companion.
  world.Add(owner, HybridCompanionSystemState());
  world.Remove<HybridCompanionLink>(owner);
  world.Remove<engine::Ref<engine::Transform>>(owner);
}

// --- Removing companions

void HybridCompanionSystem::DontDestroyHybridCompanion(Entity entity) {
  // The mark lives in the state, so it has to be set before cleanup removes that state.
  auto* state = GetWorld().Get<HybridCompanionSystemState>(entity);
  if (!state) return _logger.Error("Entity is not hybrid companion");
  state->DontDestroy = true;
}

void HybridCompanionSystem::UpdateCompanionsCleanUp() {
  Each(_ended, [this](Entity entity) {
    // Copied, because the component is removed before its values are used.
    const HybridCompanionSystemState state = *GetWorld().Get<HybridCompanionSystemState>(entity);
    GetWorld().Remove<HybridCompanionSystemState>(entity);
    if (state.DontDestroy) {
      // Frees a reusable visual for the next request with its id. A kept companion without an id
      // stays in the scene, and no later request can find it.
      if (VisualInstance* visual = FindVisual(state.ReusableVisualId)) visual->IsBusy = false;
      return;
    }
    // The empty id is never a key of the map, so this erases nothing for ordinary companions.
    if (_visualInstances.erase(state.ReusableVisualId) > 0)
      _logger.Trace("Reusable hybrid companion destroyed (ReusableVisualId={VisualId})", state.ReusableVisualId);
    DestroyCompanion(state.Companion.Get());
  });
}

void HybridCompanionSystem::DestroyCompanion(engine::SceneObject* companion) {
  if (!companion) return;
  // Keeps reusable visuals that hang on the companion, as weapons do on figures.
  for (const auto& [id, visual] : _visualInstances) {
    engine::SceneObject* kept = visual.IsBusy ? nullptr : visual.Object.Get();
    // Moving a free visual to the container takes it out of the hierarchy that is about to be
    // destroyed, so a later request with its id still finds it. The companion itself is excluded.
    if (kept && kept != companion && kept->IsBelow(*companion)) kept->SetParent(_rootContainer.Get());
  }
  engine::Destroy(companion);
}

void HybridCompanionSystem::UpdateUnsafeCompanionLinks() {
  Each(_borrowers, [this](Entity entity) {
    const HybridCompanionUnsafeLink& link = *GetWorld().Get<HybridCompanionUnsafeLink>(entity);
    // A borrowed companion counts as kept while its owner is linked, or while the visual is still
    // registered. The second case covers an owner that ended after DontDestroyHybridCompanion: its
    // link is gone, but the object lives on.
    const bool isKept =
        GetWorld().Has<HybridCompanionLink>(link.CompanionOwner) || IsReusableVisualExists(link.OwnerReusableVisualId);
    // Without the link the entity no longer matches _borrowers, so it is dropped once.
    if (!link.Companion || !isKept) GetWorld().Remove<HybridCompanionLink>(entity);
  });
}

// --- HybridCompanionCopyTransformToSceneObjectSystem

void HybridCompanionCopyTransformToSceneObjectSystem::Describe(
    engine::TypeBuilder<HybridCompanionCopyTransformToSceneObjectSystem>& t) {
  t.Base<engine::System>();
}
void HybridCompanionCopyTransformToSceneObjectSystem::Place(engine::SystemPlace& p) {
  // The pose is read from WorldMatrix, so this has to run once the transforms of the update are
  // settled, or companions would trail their entities.
  p.In("TransformGroup").After("TransformSystem");
}

void HybridCompanionCopyTransformToSceneObjectSystem::OnCreate() {
  _leaders = NewQuery().All<engine::WorldMatrix, HybridCopyTransformToSceneObject, HybridCompanionLink>();
}

void HybridCompanionCopyTransformToSceneObjectSystem::OnUpdate() {
  const engine::World& world = GetWorld();
  Each(_leaders, [&](Entity entity) {
    // A link can remain after its object is gone; such entities are skipped.
    if (engine::SceneObject* companion = FindCompanion(world, entity))
      companion->GetTransform().SetPose(ToPose(world.Get<engine::WorldMatrix>(entity)->value));
  });
}

}  // namespace battle
