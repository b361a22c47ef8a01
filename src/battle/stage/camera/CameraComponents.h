#pragma once

#include "engine/entity/Entity.h"
#include "engine/entity/SystemGroup.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace engine {
class VirtualCamera;
}

// Each virtual camera of a client's character has an entity, which moves the camera's scene object. Once a frame, after
// the characters, the systems move each entity to where its kind of camera should be, out of walls, and switch its
// virtual camera on or off. The scene's engine::CameraBrain chooses among the virtual cameras that are on.
namespace battle {

// The character that the camera shows; null: the camera doesn't move.
struct CameraTarget {
  engine::Entity Entity;
};

// The direction in which the player looks, in degrees.
struct CameraInput {
  float LookYaw = 0;
  float LookPitch = 0;
};

// The pose that the camera wants, before its CameraCorrection.
struct CameraTransform {
  engine::Vec3 Translation;
  engine::Quat Rotation;
};

// Added to the CameraTransform, so that no wall is between camera and character.
struct CameraCorrection {
  engine::Vec3 Translation;
};

// The points around which the camera turns.
struct CameraLookAt {
  engine::Vec3 Position;          // at the character's side
  engine::Vec3 CenteredPosition;  // right above the character
};

// On cameras that are only used in some situations: whether the camera is on.
struct CameraEnabled {
  bool Value = false;
};
struct VirtualCameraLink {
  engine::Ref<engine::VirtualCamera> VirtualCamera;
};

class CameraUpdateSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(CameraUpdateSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Moves the entities to the corrected poses of their cameras, and switches the virtual cameras.
class CameraTransformationResolveSystem final : public engine::System {
 public:
  ENGINE_TYPE(CameraTransformationResolveSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _cameras;
  engine::EntityQuery _switched;
};

// On a virtual camera that CameraEnabled switches.
class CameraEnabledAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(CameraEnabledAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

}  // namespace battle
