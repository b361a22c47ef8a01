#pragma once

#include "core/values/UniqueId.h"
#include "engine/scene/Component.h"

namespace battle {

// On the entity of an object of the map: the id that data, scripts and quests use for it, on servers and clients alike.
struct SceneObject {
  core::UniqueId Id;
};
// The object's state is replicated from the server.
struct SceneObjectNetworkTag {};

// Gives its object an id. Copies of an object in a scene file need ids of their own.
class SceneObjectAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(SceneObjectAuthoring)
  const core::UniqueId& Id() const { return _stringId; }
  void Convert(engine::ConvertContext& context) override;

 private:
  core::UniqueId _stringId;
  bool _isNetworkObject = false;
};

}  // namespace battle
