#pragma once

#include <memory>
#include <optional>

#include "battle/stage/effects/BoundsPoint.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// A point that effects follow.
class IPositionProvider {
 public:
  virtual ~IPositionProvider() = default;

  // In the world. False, and the value reset, when there is none now.
  virtual bool TryRetrievePosition(engine::Vec3& position) const = 0;
  virtual bool TryRetrieveRotation(engine::Quat& rotation) const = 0;
};
using PositionProviderPtr = std::shared_ptr<const IPositionProvider>;

class EntitiesPositionProvider final : public IPositionProvider {
 public:
  EntitiesPositionProvider(engine::Entity entity, const engine::World& world) : _entity(entity), _world(world) {}

  bool TryRetrievePosition(engine::Vec3& position) const override;
  bool TryRetrieveRotation(engine::Quat& rotation) const override;

 private:
  const engine::Entity _entity;
  const engine::WorldRef _world;
};

class SceneObjectPositionProvider final : public IPositionProvider {
 public:
  explicit SceneObjectPositionProvider(engine::SceneObject& target);

  bool TryRetrievePosition(engine::Vec3& position) const override;
  bool TryRetrieveRotation(engine::Quat& rotation) const override;

 private:
  const engine::Ref<engine::SceneObject> _target;
};

// Where a mark on something to interact with belongs.
class EntityInteractionAnchorPositionProvider final : public IPositionProvider {
 public:
  // The scene object is what shows the entity; null: nothing does, and the mark is where the entity is.
  EntityInteractionAnchorPositionProvider(const engine::World& world, engine::Entity entity,
                                          BoundsPointType anchorPointType, const engine::SceneObject* sceneObject);

  bool TryRetrievePosition(engine::Vec3& position) const override;
  bool TryRetrieveRotation(engine::Quat& rotation) const override;

 private:
  const engine::WorldRef _world;
  const engine::Entity _entitySource;
  const BoundsPointType _anchorPointType;
  const engine::Ref<const engine::SceneObject> _sceneObject;
  std::optional<engine::Aabb> _aabb;     // that the entity had at first, if any
  mutable std::optional<float> _height;  // of the scene object, measured when it is first needed
};

// Keeps its object where a provider is.
class CopyTransformFromPositionProvider final : public engine::Component {
 public:
  ENGINE_TYPE(CopyTransformFromPositionProvider)

  void Setup(PositionProviderPtr positionProvider) { _positionProvider = std::move(positionProvider); }
  void OnLateUpdate() override;

 private:
  bool _copyPosition = true;
  bool _copyRotation = false;
  PositionProviderPtr _positionProvider;
};

}  // namespace battle
