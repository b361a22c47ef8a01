/*
 * Turns a reference to a scene object into a HitColliderOwner, which HitColliderQuery reads to
 * report a hit on this collider as a hit on that object's entity.
 */
#include "battle/rules/world/HitColliderOwnerAuthoring.h"

#include "battle/rules/world/HitColliderQuery.h"
#include "engine/bridge/Conversion.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void HitColliderOwnerAuthoring::Describe(engine::TypeBuilder<HitColliderOwnerAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_hitColliderOwner", &HitColliderOwnerAuthoring::_hitColliderOwner);
}

void HitColliderOwnerAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(HitColliderOwner{context.EntityOf(_hitColliderOwner.Get())});
}

}  // namespace battle
