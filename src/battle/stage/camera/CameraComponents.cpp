/*
 * Turns the results of the camera systems into what the scene shows. The resolve system adds the
 * correction to the wanted pose and writes the sum to the entity's position and rotation; then it
 * passes the on/off flags to the linked virtual cameras.
 */
#include "battle/stage/camera/CameraComponents.h"

#include "engine/bridge/Conversion.h"
#include "engine/entity/Transforms.h"
#include "engine/render/VirtualCamera.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void CameraUpdateSystemGroup::Describe(engine::TypeBuilder<CameraUpdateSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void CameraUpdateSystemGroup::Place(engine::SystemPlace& p) {
  p.After("AfterPredictionSystemGroup").Before("TransformGroup").On(engine::WorldKind::Client);
}

void CameraTransformationResolveSystem::Describe(engine::TypeBuilder<CameraTransformationResolveSystem>& t) {
  t.Base<engine::System>();
}
void CameraTransformationResolveSystem::Place(engine::SystemPlace& p) {
  // The pose and its correction have to be complete by now; an earlier place in the group would
  // show values from the frame before.
  p.In("CameraUpdateSystemGroup").Last();
}

void CameraTransformationResolveSystem::OnCreate() {
  _cameras = NewQuery().All<CameraTransform, CameraCorrection, engine::Position, engine::Rotation>();
  // Cameras without CameraEnabled don't match, so their virtual cameras are left as they are.
  _switched = NewQuery().All<CameraEnabled, VirtualCameraLink>();
}

void CameraTransformationResolveSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_cameras, [&](engine::Entity camera) {
    const CameraTransform& transform = *world.Get<CameraTransform>(camera);
    // The sum goes to Position alone. CameraTransform keeps the uncorrected pose.
    world.Get<engine::Position>(camera)->value =
        transform.Translation + world.Get<CameraCorrection>(camera)->Translation;
    world.Get<engine::Rotation>(camera)->value = transform.Rotation;
  });
  Each(_switched, [&](engine::Entity camera) {
    if (engine::VirtualCamera* shown = world.Get<VirtualCameraLink>(camera)->VirtualCamera.Get())
      shown->SetEnabled(world.Get<CameraEnabled>(camera)->Value);
  });
}

void CameraEnabledAuthoring::Describe(engine::TypeBuilder<CameraEnabledAuthoring>& t) {
  t.Base<engine::Component>().Mark(engine::Requires::kSiblings, {&engine::VirtualCamera::StaticType()});
}
void CameraEnabledAuthoring::Convert(engine::ConvertContext& context) {
  // Value starts as false, so the resolve system switches the camera off until something sets it.
  context.Add<CameraEnabled>();
  context.Add(VirtualCameraLink{Find<engine::VirtualCamera>()});
}

}  // namespace battle
