#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}

namespace battle {

// Makes the collider of its object a hit box of another scene object, by a HitColliderOwner.
class HitColliderOwnerAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(HitColliderOwnerAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  engine::Ref<engine::SceneObject> _hitColliderOwner;
};

}  // namespace battle
