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

// How systems drive the animators of companions. A linked entity has a DynamicList of each kind below, which says what
// its animator is to have. After the systems of the tick, CopyAnimatorPropertiesSystem hands it all over:
//
//   world.Add(character, engine::DynamicList<AnimatorBoolProperty>{{ids.IsArmed, true}, {ids.IsDead, false}});
//
// What stays in a list is set again in every update, triggers too, until who wrote it writes another. Of two elements
// for the same parameter, the later one counts.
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

// On entities whose animators the simulation leaves alone, and on the bones of limbs that have come off a character:
// those who fill the lists pass them over.
struct AnimatorExclude {};

namespace Utils {

// Of the names of parameters, states and tags.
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
