/*
 * Describes the ragdoll settings and the authoring components to the type system, and converts
 * each component into the plain record that the ragdoll code works with. Every Convert adds one
 * record to its context: the settings for the root, a bone link for a bone, a joint link for a
 * bone that hangs on another one. Validate is a separate check of scene objects and changes
 * nothing in them.
 */
#include "battle/rules/ragdoll/RagdollAuthoring.h"

#include "engine/bridge/Conversion.h"
#include "engine/bridge/SceneBodies.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

// Each string names a field independently of the C++ member, so renaming a member doesn't change
// the registered name, and a new setting needs its own line here.
void RagdollSettings::Describe(engine::TypeBuilder<RagdollSettings>& t) {
  t.Field("GravityFactor", &RagdollSettings::GravityFactor);
  t.Field("LinearDumping", &RagdollSettings::LinearDumping);
  t.Field("AngularDumping", &RagdollSettings::AngularDumping);
  t.Field("LinearVelocityLimit", &RagdollSettings::LinearVelocityLimit);
  t.Field("AngularVelocityLimit", &RagdollSettings::AngularVelocityLimit);
  t.Field("ImpactHitRadius", &RagdollSettings::ImpactHitRadius);
  t.Field("ImpactImpulseFactor", &RagdollSettings::ImpactImpulseFactor);
  t.Field("ImpactSummaryImpulseLimit", &RagdollSettings::ImpactSummaryImpulseLimit);
  t.Field("MinimumDurationBeforeDisable", &RagdollSettings::MinimumDurationBeforeDisable);
  t.Field("MaximumDurationBeforeDisable", &RagdollSettings::MaximumDurationBeforeDisable);
  t.Field("LinearVelocityDisableThreshold", &RagdollSettings::LinearVelocityDisableThreshold);
  t.Field("AliveBonesDisableThreshold", &RagdollSettings::AliveBonesDisableThreshold);
  t.Field("EnableSelfCollision", &RagdollSettings::EnableSelfCollision);
}

void RagdollAuthoring::Describe(engine::TypeBuilder<RagdollAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_settings", &RagdollAuthoring::_settings);
}
void RagdollAuthoring::Convert(engine::ConvertContext& context) {
  // The settings are already in the form that the systems read, so they are added whole.
  context.Add(_settings);
}

// Searches below each root for ragdolls and below each ragdoll for bodies. It goes on after an
// error, so one run reports all bodies that lack the component, each with its path.
void RagdollAuthoring::Validate(const std::string& file, std::span<engine::SceneObject* const> roots) {
  static const engine::Logger kLog = engine::Logger::Get("RagdollAuthoring");
  for (const engine::SceneObject* root : roots)
    for (const auto* ragdoll : root->FindAllBelow<RagdollAuthoring>())
      for (const auto* body : ragdoll->Object().FindAllBelow<engine::PhysicsBody>())
        if (!body->Object().Find<RagdollBoneLinkAuthoring>())
          kLog.Error("{File}: {Body} has no RagdollBoneLinkAuthoring", file, body->Object().Path());
}

void RagdollBoneLinkAuthoring::Describe(engine::TypeBuilder<RagdollBoneLinkAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_triggerRagdollActivation", &RagdollBoneLinkAuthoring::_triggerRagdollActivation);
  t.Field("_isBaseBone", &RagdollBoneLinkAuthoring::_isBaseBone);
}
void RagdollBoneLinkAuthoring::Convert(engine::ConvertContext& context) {
  // Longer names are cut, shorter ones stay whole: of 70 bytes the first 61 remain. Code that
  // compares a longer name with BoneName has to cut it in the same way, and names that differ only
  // after these bytes become equal.
  constexpr size_t kLongestName = 61;  // bytes
  context.Add(RagdollBoneLink{Object().Name().substr(0, kLongestName), _triggerRagdollActivation, _isBaseBone});
}

void RagdollJointLinkAuthoring::Describe(engine::TypeBuilder<RagdollJointLinkAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_bodyPartId", &RagdollJointLinkAuthoring::_bodyPartId);
  t.Field("_jointType", &RagdollJointLinkAuthoring::_jointType);
  t.Field("_dismemberImpactFactor", &RagdollJointLinkAuthoring::_dismemberImpactFactor);
  t.Field("_dismemberLinearVelocity", &RagdollJointLinkAuthoring::_dismemberLinearVelocity);
  t.Field("_dismemberAngularVelocity", &RagdollJointLinkAuthoring::_dismemberAngularVelocity);
  t.Field("_dissectLinearVelocity", &RagdollJointLinkAuthoring::_dissectLinearVelocity);
  t.Field("_dissectAngularVelocity", &RagdollJointLinkAuthoring::_dissectAngularVelocity);
}
void RagdollJointLinkAuthoring::Convert(engine::ConvertContext& context) {
  // JointDestroyed isn't set here and keeps its default false, so every converted joint starts out
  // whole.
  context.Add(RagdollJointLink{.BodyPartId = _bodyPartId,
                               .JointType = _jointType,
                               .DismemberImpactFactor = _dismemberImpactFactor,
                               .DismemberLinearVelocity = _dismemberLinearVelocity,
                               .DismemberAngularVelocity = _dismemberAngularVelocity,
                               .DissectLinearVelocity = _dissectLinearVelocity,
                               .DissectAngularVelocity = _dissectAngularVelocity});
}

}  // namespace battle
