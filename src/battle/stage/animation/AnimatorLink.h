#pragma once

#include <cstdint>
#include <string_view>

#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"
#include "engine/scene/Component.h"

namespace engine {
class Animator;
class CommandBuffer;
class World;
}  // namespace engine

// How systems set the parameters of companions' animators. A linked entity has a DynamicList of each struct below.
// After the systems of the tick, CopyAnimatorPropertiesSystem copies the lists to the animator:
//
//   world.Add(character, engine::DynamicList<AnimatorBoolProperty>{{ids.IsArmed, true}, {ids.IsDead, false}});
//
// Elements stay in a list, and are set again in every update, triggers too, until a system changes the list. Of two
// elements for the same parameter, the later one counts.
namespace battle {

struct AnimatorLink {
  engine::Ref<engine::Animator> Animator;
};

struct AnimatorIntProperty {
  int32_t PropertyId = 0;
  int32_t Value = 0;
};
struct AnimatorFloatProperty {
  int32_t PropertyId = 0;
  float Value = 0;
};
struct AnimatorBoolProperty {
  int32_t PropertyId = 0;
  bool Value = false;
};
struct AnimatorTriggerProperty {
  int32_t PropertyId = 0;
  bool Reset = false;
};
struct AnimatorLayerWeight {
  int32_t LayerIndex = 0;
  float Value = 0;
};

// On entities whose animators the simulation doesn't control, and on the bones of limbs that were cut off: systems that
// fill the lists skip them.
struct AnimatorExclude {};

namespace Utils {

// The hash of the name of a parameter, state or tag.
int32_t StringToHash(std::string_view name);

void LinkAnimatorToEntity(engine::Animator& animator, engine::Entity entity, engine::World& world);
void LinkAnimatorToEntity(engine::Animator& animator, engine::Entity entity, engine::CommandBuffer& commandBuffer);

}  // namespace Utils

// Links an animator of a map to the entity of the component's object.
class AnimatorLinkAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(AnimatorLinkAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  engine::Ref<engine::Animator> _animator;
};

}  // namespace battle
