#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <unordered_map>

#include "engine/base/Event.h"
#include "engine/render/VariantSet.h"
#include "engine/scene/SceneObject.h"

namespace battle {

// A pool of scene objects that are used often: effects, decals, trails. Makes all instances of a prototype in advance;
// when all are in use, the next spawn reuses the oldest one. Each battle has a pool.
class ObjectsPool {
 public:
  // Makes an instance of the prototype below the parent.
  using InstantiateFunction =
      std::function<engine::SceneObject*(const engine::SceneObject& prototype, engine::SceneObject& parent)>;

  ObjectsPool();
  ObjectsPool(const ObjectsPool&) = delete;
  ObjectsPool& operator=(const ObjectsPool&) = delete;
  ~ObjectsPool();  // destroys all instances; DestroyObject does nothing afterwards

  // The size comes from the prototype's PoolableObjectConfiguration; without one, an error is logged. Only the first
  // call for a prototype counts. The prototype has to outlive the pool.
  void Prepare(const engine::SceneObject& prototype, const InstantiateFunction& instantiate = {});
  void Prepare(const engine::SceneObject& prototype, uint32_t count, const InstantiateFunction& instantiate = {},
               bool disableWarningOnReuse = false);
  void PrepareWithCountFallback(const engine::SceneObject& prototype, const InstantiateFunction& instantiate,
                                uint32_t countFallback);

  // Resets the instance and places it, even if it was still in use. Null, with an error in the log, for prototypes that
  // weren't prepared.
  engine::SceneObject* Spawn(const engine::SceneObject& prototype, const engine::Pose& pose);
  engine::SceneObject* Spawn(const engine::SceneObject& prototype, engine::SceneObject& parent);  // at its pose

  // Returns the instance to its pool, or destroys an object that belongs to none. Call it once for each spawn.
  static void DestroyObject(engine::SceneObject& instance);

  uint32_t GetPoolSize(const engine::SceneObject& prototype) const;  // 0: not prepared
  uint32_t GetFreeInstancesCount(const engine::SceneObject& prototype) const;

  // Raised with the prototype and the instance.
  engine::Event<const engine::SceneObject&, engine::SceneObject&> ObjectReturnedToPoolEvent;

 private:
  struct Pooled {
    uint32_t PoolSize = 0;
    bool WarnsOnReuse = true;  // false after the first warning
    std::list<engine::Ref<engine::SceneObject>> Free, Active;
  };

  Pooled* Find(const engine::SceneObject& prototype);
  engine::SceneObject* Spawn(const engine::SceneObject& prototype, engine::SceneObject* parent,
                             const engine::Pose& pose);
  void Return(engine::SceneObject& instance, const engine::SceneObject& prototype);
  void WarmUp(const engine::SceneObject& object);

  std::unordered_map<const engine::SceneObject*, Pooled> _pools;
  engine::VariantSet _shaderVariants;
  engine::Ref<engine::SceneObject> _poolRoot;  // parent of the free instances; destroyed with its scene
};

// On instances of a pool: leads to the pool.
class OwnerPoolData final : public engine::Component {
 public:
  ENGINE_TYPE(OwnerPoolData)
  void SetPoolData(ObjectsPool* owner, const engine::SceneObject* poolTemplate) {
    _owner = owner;
    _poolTemplate = poolTemplate;
  }
  ObjectsPool* GetOwnerPool() const { return _owner; }  // null when the pool was destroyed
  const engine::SceneObject* GetPoolTemplate() const { return _poolTemplate; }

 private:
  ObjectsPool* _owner = nullptr;
  const engine::SceneObject* _poolTemplate = nullptr;
};

// On templates: how many instances ObjectsPool makes.
class PoolableObjectConfiguration final : public engine::Component {
 public:
  ENGINE_TYPE(PoolableObjectConfiguration)
  uint32_t GetPoolSize() const { return _poolSize; }
  bool DisableWarningOnReuse() const { return _disableWarningOnReuse; }

 private:
  uint32_t _poolSize = 10;
  bool _disableWarningOnReuse = false;
};

// Returns its object to the pool some seconds after the object was enabled.
class DestroyAfter final : public engine::Component {
 public:
  ENGINE_TYPE(DestroyAfter)
  void OnEnable() override { _time = 0; }
  void OnUpdate() override;

 private:
  float _seconds = 1;
  float _time = 0;
};

}  // namespace battle
