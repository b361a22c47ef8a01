/*
 * Builds the MovablePhysicalBody of an entity from two assets: one gives the mass, gravity and
 * limits of the step, the other gives what the body collides with. Convert checks that both are
 * set, then adds the body along with a blank MoveResult, which the collision step fills.
 */
#include "battle/rules/locomotion/MovablePhysicalBodyAuthoring.h"

#include "core/utils/CheckUtils.h"
#include "engine/bridge/Conversion.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void MovablePhysicalBodyAssets::Describe(engine::TypeBuilder<MovablePhysicalBodyAssets>& t) {
  using Asset = MovablePhysicalBodyAssets;
  t.Base<SettingsAsset>();
  t.Field("Gravity", &Asset::Gravity);
  t.Field("Mass", &Asset::Mass);
  t.Field("GroundDescentFactor", &Asset::GroundDescentFactor);
  t.Field("SkinWidth", &Asset::SkinWidth);
  t.Field("ContactTolerance", &Asset::ContactTolerance);
  t.Field("MaxSlope", &Asset::MaxSlope);
  t.Field("MaxMovementSpeed", &Asset::MaxMovementSpeed);
  t.Field("MaxIterations", &Asset::MaxIterations);
  t.Field("AffectPhysicsBodies", &Asset::AffectPhysicsBodies);
}
void MovablePhysicalBodyAuthoring::Describe(engine::TypeBuilder<MovablePhysicalBodyAuthoring>& t) {
  t.Base<Component>();
  t.Field("_settings", &MovablePhysicalBodyAuthoring::_settings);
  t.Field("_physicsMaterial", &MovablePhysicalBodyAuthoring::_physicsMaterial);
}

void MovablePhysicalBodyAuthoring::Convert(engine::ConvertContext& context) {
  // Both references are followed below, so a missing one has to end the conversion here; the
  // object's name goes into the check to tell which template it is.
  core::CheckUtils::ReferenceExistOrThrow(_settings, "_settings", context.Object().Name());
  core::CheckUtils::ReferenceExistOrThrow(_physicsMaterial, "_physicsMaterial", context.Object().Name());
  context.Add(CreateMovablePhysicalBody(*_settings, *_physicsMaterial));
  context.Add(MoveResult());
}

MovablePhysicalBody MovablePhysicalBodyAuthoring::CreateMovablePhysicalBody(
    const MovablePhysicalBodyAssets& settings, const engine::ShapeSettingsAsset& physicsMaterial) {
  // Designers give the slope in degrees, the body holds radians: 45 becomes about 0.785.
  constexpr float kRadians = 0.017453292f;
  // Both masks must have some bit set, or MovementCollisionsResolveSystem::Resolve doesn't move
  // the body but returns its former result.
  const engine::CollisionFilter& filter = physicsMaterial.Settings().filter;
  return {.Gravity = settings.Gravity,
          .Mass = settings.Mass,
          .GroundDescentFactor = settings.GroundDescentFactor,
          .SkinWidth = settings.SkinWidth,
          .ContactTolerance = settings.ContactTolerance,
          .MaxSlope = settings.MaxSlope * kRadians,
          .MaxMovementSpeed = settings.MaxMovementSpeed,
          .MaxIterations = settings.MaxIterations,
          .AffectPhysicsBodies = settings.AffectPhysicsBodies,
          .CollisionFilter = {.belongsTo = filter.belongsTo, .collidesWith = filter.collidesWith}};
}

}  // namespace battle
