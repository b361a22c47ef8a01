#pragma once

#include <cstdint>

#include "battle/stage/animation/AnimatorLink.h"

namespace battle {

// Writes the parameters of an entity's animator anew: what isn't written keeps its value in the animator, and triggers
// of the update before aren't set again. The entity has to be linked to an animator.
class AnimatorParameterWriter {
 public:
  AnimatorParameterWriter(engine::World& world, engine::Entity entity);

  void Int(int32_t id, int32_t value) { _ints.Add({id, value}); }
  void Float(int32_t id, float value) { _floats.Add({id, value}); }
  void Bool(int32_t id, bool value) { _bools.Add({id, value}); }
  void Trigger(int32_t id) { _triggers.Add({id}); }
  void ResetTrigger(int32_t id) { _triggers.Add({.PropertyId = id, .Reset = true}); }
  void LayerWeight(int32_t layer, float weight) { _layerWeights.Add({layer, weight}); }

 private:
  engine::DynamicList<AnimatorIntProperty>& _ints;
  engine::DynamicList<AnimatorFloatProperty>& _floats;
  engine::DynamicList<AnimatorBoolProperty>& _bools;
  engine::DynamicList<AnimatorTriggerProperty>& _triggers;
  engine::DynamicList<AnimatorLayerWeight>& _layerWeights;
};

}  // namespace battle
