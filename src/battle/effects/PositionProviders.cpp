/*
 * Lets effects follow something in the world without knowing what it is. The entity's provider
 * reads the entity's world matrix anew at each call, so its answers move with the entity and fail
 * once the world or the matrix is gone. The component asks its provider in each late update and
 * copies the answer to its own object.
 */
#include "battle/effects/PositionProviders.h"

#include "engine/entity/Transforms.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Quat;
using engine::Vec3;

const engine::Mat4* EntitiesPositionProvider::FindMatrix() const {
  const engine::World* world = _world.Get();
  const auto* matrix = world ? world->Get<engine::WorldMatrix>(_entity) : nullptr;
  return matrix ? &matrix->value : nullptr;
}

bool EntitiesPositionProvider::TryRetrievePosition(Vec3& position) const {
  const engine::Mat4* matrix = FindMatrix();
  position = matrix ? matrix->columns[3].Xyz() : Vec3();
  return matrix;
}

bool EntitiesPositionProvider::TryRetrieveRotation(Quat& rotation) const {
  const engine::Mat4* matrix = FindMatrix();
  rotation = matrix ? Quat::FromMatrix(*matrix) : Quat();
  return matrix;
}

void CopyTransformFromPositionProvider::Describe(engine::TypeBuilder<CopyTransformFromPositionProvider>& t) {
  t.Base<Component>().Mark(engine::Steps::kLateUpdate);
  t.Field("_copyPosition", &CopyTransformFromPositionProvider::_copyPosition);
  t.Field("_copyRotation", &CopyTransformFromPositionProvider::_copyRotation);
}

void CopyTransformFromPositionProvider::OnLateUpdate() {
  Vec3 position;
  Quat rotation;
  // Both values have to be there even when only one is copied; otherwise the object stays where it
  // was.
  if (!_positionProvider || !_positionProvider->TryRetrievePosition(position) ||
      !_positionProvider->TryRetrieveRotation(rotation))
    return;
  if (_copyPosition) GetTransform().SetPosition(position);
  if (_copyRotation) GetTransform().SetRotation(rotation);
}

}  // namespace battle
