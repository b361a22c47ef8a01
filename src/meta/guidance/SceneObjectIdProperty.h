#pragma once

#include <memory>

#include "core/scripting/ListProperties.h"
#include "meta/guidance/SceneObjectId.h"

namespace meta {

// A thing on the map as a variable of scripts. Set makes both variables share the id, a clone has its own. It can't be
// added: that throws. Without a value it equals nothing.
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
