#pragma once

#include <memory>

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
  const engine::Mat4* FindMatrix() const;

  const engine::Entity _entity;
  const engine::WorldRef _world;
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
