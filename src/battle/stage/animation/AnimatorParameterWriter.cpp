/*
 * Empties an entity's parameter lists on construction and keeps references to them, to which the
 * inline methods append.
 */
#include "battle/stage/animation/AnimatorParameterWriter.h"

#include "engine/entity/World.h"

namespace battle {

namespace {

template <class T>
engine::DynamicList<T>& Emptied(engine::World& world, engine::Entity entity) {
  auto& list = *world.Get<engine::DynamicList<T>>(entity);
  list.Clear();
  return list;
}

}  // namespace

// A second writer for the same entity discards what the first one wrote. The writer must not
// outlive the lists, as it holds no copies.
AnimatorParameterWriter::AnimatorParameterWriter(engine::World& world, engine::Entity entity)
    : _ints(Emptied<AnimatorIntProperty>(world, entity)),
      _floats(Emptied<AnimatorFloatProperty>(world, entity)),
      _bools(Emptied<AnimatorBoolProperty>(world, entity)),
      _triggers(Emptied<AnimatorTriggerProperty>(world, entity)),
      _layerWeights(Emptied<AnimatorLayerWeight>(world, entity)) {}

}  // namespace battle
