/*
 * Links an animator to an entity by adding the link and an empty list for each kind of parameter.
 * Both overloads of LinkAnimatorToEntity use one template, so a world and a command buffer receive
 * the same components in the same order. AnimatorLinkAuthoring takes this path during conversion,
 * writing directly to the world.
 */
#include "battle/stage/animation/AnimatorLink.h"

#include "engine/anim/Animator.h"
#include "engine/base/Error.h"
#include "engine/bridge/Conversion.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::DynamicList;

namespace {

// `target` is a world or a command buffer.
template <class Target>
void Link(engine::Animator& animator, engine::Entity entity, Target& target) {
  target.Add(entity, AnimatorLink{&animator});
  // The lists are added even though they are empty: CopyAnimatorPropertiesSystem matches only
  // entities that have all of them, and AnimatorParameterWriter dereferences each one.
  target.Add(entity, DynamicList<AnimatorIntProperty>());
  target.Add(entity, DynamicList<AnimatorFloatProperty>());
  target.Add(entity, DynamicList<AnimatorBoolProperty>());
  target.Add(entity, DynamicList<AnimatorTriggerProperty>());
  target.Add(entity, DynamicList<AnimatorLayerWeight>());
}

}  // namespace

int32_t Utils::StringToHash(std::string_view name) {
  return engine::AnimHash(name);
}

void Utils::LinkAnimatorToEntity(engine::Animator& animator, engine::Entity entity, engine::World& world) {
  Link(animator, entity, world);
}
void Utils::LinkAnimatorToEntity(engine::Animator& animator, engine::Entity entity,
                                 engine::CommandBuffer& commandBuffer) {
  Link(animator, entity, commandBuffer);
}

void AnimatorLinkAuthoring::Describe(engine::TypeBuilder<AnimatorLinkAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_animator", &AnimatorLinkAuthoring::_animator);
}

void AnimatorLinkAuthoring::Convert(engine::ConvertContext& context) {
  engine::Animator* animator = _animator.Get();
  // Fails before anything is added, so the entity isn't left with a link to nothing.
  if (!animator) throw engine::ArgumentNull("_animator");
  Utils::LinkAnimatorToEntity(*animator, context.Target(), context.World());
}

}  // namespace battle
