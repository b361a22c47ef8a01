/*
 * Gives the entity of a map object its SceneObject id, and the network tag if it is set.
 */
#include "battle/rules/world/SceneObject.h"

#include "engine/bridge/Conversion.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("SceneObjectAuthoring");

void SceneObjectAuthoring::Describe(engine::TypeBuilder<SceneObjectAuthoring>& t) {
  t.Base<Component>().Mark(engine::Requires::kOnePerObject);
  t.Field("_stringId", &SceneObjectAuthoring::_stringId);
  t.Field("_isNetworkObject", &SceneObjectAuthoring::_isNetworkObject);
}

void SceneObjectAuthoring::Convert(engine::ConvertContext& context) {
  // An empty id could not tell objects apart, so the entity gets neither SceneObject nor the
  // network tag, and the conversion goes on without them.
  if (_stringId.IsEmpty()) return kLog.Error("Can't convert SceneObject with empty id (name={Name})", Object().Name());
  context.Add(SceneObject{_stringId});
  if (_isNetworkObject) context.Add<SceneObjectNetworkTag>();
}

}  // namespace battle
