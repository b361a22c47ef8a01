#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <unordered_map>

#include "engine/base/Event.h"
#include "engine/render/VariantSet.h"
#include "engine/scene/SceneObject.h"

namespace battle {

// Scene objects that are used over and over: effects, decals, trails. Each template gets its number of instances at
// once; when all are in use, the next spawn takes the one that has been so for longest. One pool for each battle.
class ObjectsPool {
 public:
  // Makes an instance below the parent.
  using InstantiateFunction =
      std::function<engine::SceneObject*(const engine::SceneObject& prototype, engine::SceneObject& parent)>;

  ObjectsPool();
  ObjectsPool(const ObjectsPool&) = delete;
  ObjectsPool& operator=(const ObjectsPool&) = delete;
  ~ObjectsPool();  // with all instances; giving one back later does nothing

  // With the size that the prototype's PoolableObjectConfiguration gives; an error in the log without one. Only the
  // first preparation of a prototype counts. It has to outlive the pool.
  void Prepare(const engine::SceneObject& prototype, const InstantiateFunction& instantiate = {});
  void Prepare(const engine::SceneObject& prototype, uint32_t count, const InstantiateFunction& instantiate = {},
               bool disableWarningOnReuse = false);
  void PrepareWithCountFallback(const engine::SceneObject& prototype, const InstantiateFunction& instantiate,
                                uint32_t countFallback);

  // Anew in its place, also when it was still in use there or elsewhere. Null, and an error in the log, for prototypes
  // that weren't prepared.
  engine::SceneObject* Spawn(const engine::SceneObject& prototype, const engine::Pose& pose);
  engine::SceneObject* Spawn(const engine::SceneObject& prototype, engine::SceneObject& parent);  // where that is

  // Gives it back to its pool, or destroys an object of no pool. Once for each spawn.
  static void DestroyObject(engine::SceneObject& instance);

  uint32_t GetPoolSize(const engine::SceneObject& prototype) const;  // 0: not prepared
  uint32_t GetFreeInstancesCount(const engine::SceneObject& prototype) const;

  // An instance of the prototype was given back.
  engine::Event<const engine::SceneObject&, engine::SceneObject&> ObjectReturnedToPoolEvent;

 private:
  struct Pooled {
    uint32_t PoolSize = 0;
    bool WarnsOnReuse = true;  // until it has
    std::list<engine::Ref<engine::SceneObject>> Free, Active;
  };

  Pooled* Find(const engine::SceneObject& prototype);
  engine::SceneObject* Spawn(const engine::SceneObject& prototype, engine::SceneObject* parent,
                             const engine::Pose& pose);
  void Return(engine::SceneObject& instance, const engine::SceneObject& prototype);
  void WarmUp(const engine::SceneObject& object);

  std::unordered_map<const engine::SceneObject*, Pooled> _pools;
  engine::VariantSet _shaderVariants;
  engine::Ref<engine::SceneObject> _poolRoot;  // of the free ones; ends with its scene
};

// On instances of a pool.
class OwnerPoolData final : public engine::Component {
 public:
  ENGINE_TYPE(OwnerPoolData)
  void SetPoolData(ObjectsPool* owner, const engine::SceneObject* poolTemplate) {
    _owner = owner;
    _poolTemplate = poolTemplate;
  }
  ObjectsPool* GetOwnerPool() const { return _owner; }  // null when it is gone
  const engine::SceneObject* GetPoolTemplate() const { return _poolTemplate; }

 private:
  ObjectsPool* _owner = nullptr;
  const engine::SceneObject* _poolTemplate = nullptr;
};

// On templates: how many instances a pool makes.
class PoolableObjectConfiguration final : public engine::Component {
 public:
  ENGINE_TYPE(PoolableObjectConfiguration)
  uint32_t GetPoolSize() const { return _poolSize; }
  bool DisableWarningOnReuse() const { return _disableWarningOnReuse; }

 private:
  uint32_t _poolSize = 10;
  bool _disableWarningOnReuse = false;
};

// Gives its object back to the pool when it has been enabled for longer than that.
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
