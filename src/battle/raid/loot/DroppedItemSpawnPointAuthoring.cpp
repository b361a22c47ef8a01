#include "battle/raid/loot/DroppedItemSpawnPointAuthoring.h"

#include "battle/rules/items/DroppedItem.h"
#include "battle/rules/world/SceneObject.h"
#include "engine/base/Error.h"
#include "engine/bridge/Conversion.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("DroppedItemSpawnPointAuthoring");

void Describe(engine::TypeBuilder<DroppedItemSpawnPointAuthoring::SpawnPointTypes>& t) {
  using Types = DroppedItemSpawnPointAuthoring::SpawnPointTypes;
  t.Value("SoloItem", Types::SoloItem);
  t.Value("Container", Types::Container);
  t.Value("InvisibleContainer", Types::InvisibleContainer);
}

void DroppedItemSpawnPointAuthoring::Describe(engine::TypeBuilder<DroppedItemSpawnPointAuthoring>& t) {
  t.Base<Component>();
  t.Field("_isLegacy", &DroppedItemSpawnPointAuthoring::_isLegacy);
  t.Field("_spawnPointType", &DroppedItemSpawnPointAuthoring::_spawnPointType);
  t.Field("_containerTemplateId", &DroppedItemSpawnPointAuthoring::_containerTemplateId);
  t.Field("_overrideInteractionCollider", &DroppedItemSpawnPointAuthoring::_overrideInteractionCollider);
  t.Field("_overrideInteractionColliderCenter", &DroppedItemSpawnPointAuthoring::_overrideInteractionColliderCenter);
  t.Field("_overrideInteractionColliderSize", &DroppedItemSpawnPointAuthoring::_overrideInteractionColliderSize);
  t.Field("_mainItemAutoRespawn", &DroppedItemSpawnPointAuthoring::_mainItemAutoRespawn);
}

void DroppedItemSpawnPointAuthoring::Convert(engine::ConvertContext& context) {
  const std::string& name = Object().Name();
  DroppedItemSpawnPoint point{.ItemSpawnPointName = name, .AutoRespawn = _mainItemAutoRespawn, .IsLegacy = _isLegacy};
  if (_spawnPointType != SpawnPointTypes::SoloItem && !_containerTemplateId.empty()) {
    point.ContainerTemplateId = core::UniqueId::Parse(_containerTemplateId);
    if (!point.ContainerTemplateId)
      return kLog.Error("Can't parse template id {TemplateId} on object {Name}", _containerTemplateId, name);
  }
  const auto* sceneObject = Object().Find<SceneObjectAuthoring>();
  if (!sceneObject) throw engine::InvalidOperation("The item spawn point " + name + " has no SceneObjectAuthoring");
  point.ItemSpawnPointId = sceneObject->Id();
  context.Add(std::move(point));
  if (_overrideInteractionCollider)
    context.Add(
        OverrideInteractionCollider{true, _overrideInteractionColliderCenter, _overrideInteractionColliderSize});
}

}  // namespace battle
