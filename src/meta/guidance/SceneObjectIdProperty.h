#pragma once

#include <memory>

#include "core/scripting/ListProperties.h"
#include "meta/guidance/SceneObjectId.h"

namespace meta {

// A script variable that refers to an object on the map. After Set, both variables share the id; a clone has its own.
// Adding throws. A variable without a value equals no other one.
class SceneObjectIdProperty final : public core::ValueProperty<SceneObjectIdProperty, std::shared_ptr<SceneObjectId>> {
 public:
  ENGINE_TYPE(SceneObjectIdProperty)
  using ValueProperty::ValueProperty;
  void Add(const IBlackboardProperty* value) override;
  core::CompareResult Compare(const IBlackboardProperty* value) const override;
  std::unique_ptr<IBlackboardProperty> Clone() const override;
};

class ListSceneObjectIdProperty final : public core::ListProperty<ListSceneObjectIdProperty, SceneObjectIdProperty> {
 public:
  ENGINE_TYPE(ListSceneObjectIdProperty)
};

}  // namespace meta
