#pragma once

#include "engine/entity/System.h"

namespace battle {

// The entity follows another one, and stays where it is when that one is gone.
struct CopyTransformFromEntity {
  engine::Entity Source;
};

class CopyTransformFromEntitySystem final : public engine::System {
 public:
  ENGINE_TYPE(CopyTransformFromEntitySystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _followers;
};

}  // namespace battle
