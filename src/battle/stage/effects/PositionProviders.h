#pragma once

#include <memory>
#include <optional>

#include "battle/stage/effects/BoundsPoint.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// Provides a position that effects follow.
class IPositionProvider {
 public:
  virtual ~IPositionProvider() = default;

  // In world space. Returns false, and resets the value, when there is none now.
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

// The position for a marker on an entity that players can use.
class EntityInteractionAnchorPositionProvider final : public IPositionProvider {
 public:
  // `sceneObject` shows the entity. With null, the marker is in the middle of the entity's collider, or
  // at its position.
  EntityInteractionAnchorPositionProvider(const engine::World& world, engine::Entity entity,
                                          BoundsPointType anchorPointType, const engine::SceneObject* sceneObject);

  bool TryRetrievePosition(engine::Vec3& position) const override;
  bool TryRetrieveRotation(engine::Quat& rotation) const override;

 private:
  const engine::WorldRef _world;
  const engine::Entity _entitySource;
  const BoundsPointType _anchorPointType;
  const engine::Ref<const engine::SceneObject> _sceneObject;
  std::optional<engine::Aabb> _aabb;     // the entity's box when the provider was made, if any
  mutable std::optional<float> _height;  // of the scene object; measured on first use
};

// Moves its object with a position provider.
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
