#pragma once

#include "engine/entity/Entity.h"
#include "engine/entity/SystemGroup.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace engine {
class VirtualCamera;
}

// The virtual cameras of a client's character have an entity each, which leads their scene object. Once a frame, when
// the characters have moved, every entity goes where its kind of camera wants to be, out of walls, and then switches
// its virtual camera on or off. Among those that are on the scene's engine::CameraBrain chooses.
namespace battle {

// The character that the camera shows; null: it stays as it is.
struct CameraTarget {
  engine::Entity Entity;
};

// Where the player looks, in degrees.
struct CameraInput {
  float LookYaw = 0;
  float LookPitch = 0;
};

// What the camera wants.
struct CameraTransform {
  engine::Vec3 Translation;
  engine::Quat Rotation;
};

// Added to it, so that nothing stands in the way.
struct CameraCorrection {
  engine::Vec3 Translation;
};

// About what the camera turns.
struct CameraLookAt {
  engine::Vec3 Position;          // beside the character
  engine::Vec3 CenteredPosition;  // right above it
};

// On cameras that only some situations call for.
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

// Puts the entities where the cameras shall be, and switches the virtual cameras.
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

// On a virtual camera that is switched by CameraEnabled.
class CameraEnabledAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(CameraEnabledAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

}  // namespace battle
