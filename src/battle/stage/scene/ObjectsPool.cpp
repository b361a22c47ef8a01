/*
 * Keeps ready-made instances of templates and lends them out instead of creating and destroying
 * objects during play. Prepare must fill the pool of a prototype before Spawn can serve it.
 * Instances move between a Free and an Active list, and OwnerPoolData on an instance leads
 * DestroyObject back to its pool and prototype. When no instance is free, Spawn takes the one that
 * has been active longest, so a pool doesn't grow past its prepared size.
 */
#include "battle/stage/scene/ObjectsPool.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Environment.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::SceneObject;

static const engine::Logger kLog = engine::Logger::Get("ObjectsPool");

ObjectsPool::ObjectsPool() : _poolRoot(&engine::CreateObject("SpawnManager_Root")) {}

ObjectsPool::~ObjectsPool() {
  kLog.Info("Destroy pool");
  for (const auto& [prototype, pool] : _pools)
    for (const auto* instances : {&pool.Free, &pool.Active})
      for (const engine::Ref<SceneObject>& instance : *instances)
        if (SceneObject* object = instance.Get()) {
          // Detaches survivors from the pool before it is gone: a later DestroyObject on such an
          // instance finds no owner and does nothing, rather than calling into a dead pool.
          object->Find<OwnerPoolData>()->SetPoolData(nullptr, nullptr);
          engine::Destroy(object);
        }
  // Active instances may hang under other parents, so destroying the root alone wouldn't reach
  // them.
  if (_poolRoot) engine::Destroy(_poolRoot.Get());
}

// --- Filling the pool

void ObjectsPool::Prepare(const SceneObject& prototype, const InstantiateFunction& instantiate) {
  if (const auto* configuration = prototype.Find<PoolableObjectConfiguration>())
    return Prepare(prototype, configuration->GetPoolSize(), instantiate, configuration->DisableWarningOnReuse());
  kLog.Error("Can't prepare {Template}: add a PoolableObjectConfiguration to it", prototype.Name());
}

void ObjectsPool::PrepareWithCountFallback(const SceneObject& prototype, const InstantiateFunction& instantiate,
                                           uint32_t countFallback) {
  // The configuration on the prototype wins over the fallback count.
  if (prototype.Find<PoolableObjectConfiguration>()) return Prepare(prototype, instantiate);
  Prepare(prototype, countFallback, instantiate);
}

void ObjectsPool::Prepare(const SceneObject& prototype, uint32_t count, const InstantiateFunction& instantiate,
                          bool disableWarningOnReuse) {
  if (count == 0) throw engine::Argument("Count must be greater or equals to 1");
  // A second call for the same prototype changes nothing, even with a larger count. A count of
  // zero throws before this is reached.
  if (Find(prototype)) return;
  // PoolSize keeps the requested count even if some instances can't be made: with 5 requested and
  // one failure, it is 5 while Free holds 4.
  Pooled pool{.PoolSize = count, .WarnsOnReuse = !disableWarningOnReuse};
  for (uint32_t i = 0; i < count; ++i) {
    SceneObject* instance =
        instantiate ? instantiate(prototype, *_poolRoot) : engine::Instantiate(prototype, _poolRoot.Get());
    if (!instance) continue;  // Instantiate has logged the error
    instance->SetActive(false);
    // A copy may already carry the component from its prototype; it is then filled in rather than
    // added twice. The address of the prototype is stored and is also the key in _pools, so the
    // prototype must stay in place while the pool is used.
    auto* data = instance->Find<OwnerPoolData>();
    (data ? *data : instance->AddComponent<OwnerPoolData>()).SetPoolData(this, &prototype);
    pool.Free.emplace_back(instance);
  }
  const size_t variantsBefore = _shaderVariants.Count();
  // One instance is enough, as the others come from the same prototype.
  if (!pool.Free.empty()) WarmUp(*pool.Free.front());
  // Skipped when this prototype brought no new variants, so known ones aren't warmed up again.
  if (_shaderVariants.Count() > variantsBefore) _shaderVariants.WarmUp();
  _pools.emplace(&prototype, std::move(pool));
}

void ObjectsPool::WarmUp(const SceneObject& object) {
  const bool hasFog = engine::Environment::Get().hasFog;
  for (const auto* renderer : object.FindAllBelow<engine::Renderer>()) {
    for (const auto& material : renderer->SharedMaterials()) {
      if (!material) continue;
      engine::ShaderVariant variant{.shader = material->Shader(), .keywords = material->Keywords()};
      // Built before the fog keyword is inserted, so the shadow pass goes without it. With fog and
      // shadows on, a material with keyword K yields a ShadowCaster variant with K and another
      // variant with FOG_LINEAR and K.
      if (renderer->Shadows() != engine::ShadowMode::Off)
        _shaderVariants.Add({variant.shader, engine::ShaderPass::ShadowCaster, variant.keywords});
      if (hasFog) variant.keywords.insert(variant.keywords.begin(), "FOG_LINEAR");
      _shaderVariants.Add(std::move(variant));
    }
  }
}

// --- Spawning and returning

ObjectsPool::Pooled* ObjectsPool::Find(const SceneObject& prototype) {
  const auto found = _pools.find(&prototype);
  return found == _pools.end() ? nullptr : &found->second;
}

SceneObject* ObjectsPool::Spawn(const SceneObject& prototype, const engine::Pose& pose) {
  return Spawn(prototype, nullptr, pose);
}
SceneObject* ObjectsPool::Spawn(const SceneObject& prototype, SceneObject& parent) {
  // Starts at the parent's own position and rotation.
  return Spawn(prototype, &parent, parent.GetTransform().WorldPose());
}

SceneObject* ObjectsPool::Spawn(const SceneObject& prototype, SceneObject* parent, const engine::Pose& pose) {
  Pooled* pool = Find(prototype);
  if (!pool) {
    kLog.Error("Can't find template {Template}. Call Prepare first", prototype.Name());
    return nullptr;
  }
  // Free instances come first. In a pool of two with A and B active, a third Spawn takes A, and
  // the order becomes B, A, so the next one takes B.
  auto& source = pool->Free.empty() ? pool->Active : pool->Free;
  if (source.empty()) return nullptr;
  // The exchange runs only when an active instance is reused, and clears the flag, so the warning
  // appears once for a pool.
  if (&source == &pool->Active && std::exchange(pool->WarnsOnReuse, false))
    kLog.Warn("An active instance of {Template} is used again, increase the pool size (Count={Count})",
              prototype.Name(), source.size());
  SceneObject* instance = source.front().Get();
  // Something else destroyed the instance. Its entry is dropped and this call fails, but the next
  // call tries the following entry.
  if (!instance) {
    source.pop_front();
    kLog.Error("An instance of template {Template} was destroyed", prototype.Name());
    return nullptr;
  }
  // Moves the list node without copying it. This also works when the source is Active itself: the
  // front entry goes to the back and counts as the newest.
  pool->Active.splice(pool->Active.end(), source, source.begin());
  instance->GetTransform().SetPose(pose);
  instance->SetParent(parent);
  // Local scale is relative to the parent, so it is reset after the parent is set.
  instance->GetTransform().SetLocalScale(engine::Vec3::One());
  // An instance taken from Active is still switched on, and SetActive(true) alone would change
  // nothing. Switching it off first makes it start again like a free one.
  instance->SetActive(false);
  instance->SetActive(true);
  return instance;
}

// An object without OwnerPoolData is really destroyed, a pooled one returns to its pool, and one
// whose pool is gone is left alone.
void ObjectsPool::DestroyObject(SceneObject& instance) {
  const auto* data = instance.Find<OwnerPoolData>();
  if (!data) return engine::Destroy(&instance);
  if (data->GetOwnerPool() && data->GetPoolTemplate()) data->GetOwnerPool()->Return(instance, *data->GetPoolTemplate());
}

void ObjectsPool::Return(SceneObject& instance, const SceneObject& prototype) {
  // Entries aren't removed from _pools while the pool lives, so an instance whose data names this
  // pool and prototype finds its list.
  Pooled& pool = *Find(prototype);
  const auto isIt = [&](const engine::Ref<SceneObject>& other) { return other.Get() == &instance; };
  const auto active = std::ranges::find_if(pool.Active, isIt);
  if (active == pool.Active.end()) return;  // the instance was returned before
  instance.SetActive(false);
  instance.SetParent(_poolRoot.Get());
  // Goes to the end while Spawn takes from the front, so the instance that has been free longest
  // is used next.
  pool.Free.splice(pool.Free.end(), pool.Active, active);
  // Raised last, when the instance is already inactive, below the root and free to be spawned
  // again.
  ObjectReturnedToPoolEvent.Raise(prototype, instance);
}

uint32_t ObjectsPool::GetPoolSize(const SceneObject& prototype) const {
  const auto found = _pools.find(&prototype);
  return found == _pools.end() ? 0 : found->second.PoolSize;
}
uint32_t ObjectsPool::GetFreeInstancesCount(const SceneObject& prototype) const {
  const auto found = _pools.find(&prototype);
  return found == _pools.end() ? 0 : static_cast<uint32_t>(found->second.Free.size());
}

// --- OwnerPoolData

void OwnerPoolData::Describe(engine::TypeBuilder<OwnerPoolData>& t) {
  t.Base<engine::Component>();
}

void PoolableObjectConfiguration::Describe(engine::TypeBuilder<PoolableObjectConfiguration>& t) {
  t.Base<engine::Component>();
  t.Field("_poolSize", &PoolableObjectConfiguration::_poolSize);
  t.Field("_disableWarningOnReuse", &PoolableObjectConfiguration::_disableWarningOnReuse);
}

void DestroyAfter::Describe(engine::TypeBuilder<DestroyAfter>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_seconds", &DestroyAfter::_seconds);
}

void DestroyAfter::OnUpdate() {
  _time += engine::FrameClock::Get().Delta();
  // The comparison is strict: with _seconds at 1 and frames of 0.5, the sums are 0.5, 1.0 and 1.5,
  // and the third update ends the object. Pooled objects go back to their pool here.
  if (_seconds < _time) ObjectsPool::DestroyObject(Object());
}

}  // namespace battle
