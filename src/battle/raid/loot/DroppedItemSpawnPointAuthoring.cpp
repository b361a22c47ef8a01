/*
 * Binds the fields of the loot authoring components to names for the type system and converts most
 * of these components into the plain data that the battle works with. Convert only copies values
 * into the context and spawns nothing itself. The spawn point and its group also build readable
 * names, which rest on the id of the SceneObjectAuthoring on the same object. Convert doesn't call
 * MakeName; it stores the object's name as it is.
 */
#include "battle/raid/loot/DroppedItemSpawnPointAuthoring.h"

#include "battle/rules/state/DroppedItem.h"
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

void Describe(engine::TypeBuilder<DroppedItemSpawnPointAuthoring::VisualSizes>& t) {
  using enum DroppedItemSpawnPointAuthoring::VisualSizes;
  t.Value("Small", Small).Value("Medium", Medium).Value("Big", Big).Value("Large", Large);
}

// Each string is tied to its member by hand. Renaming a member leaves the registered name as it
// was, and a new field stays unknown to the type system until it is added here.
void DroppedItemSpawnPointAuthoring::Describe(engine::TypeBuilder<DroppedItemSpawnPointAuthoring>& t) {
  t.Base<Component>();
  t.Field("_isLegacy", &DroppedItemSpawnPointAuthoring::_isLegacy);
  t.Field("_areaName", &DroppedItemSpawnPointAuthoring::_areaName);
  t.Field("_visualSize", &DroppedItemSpawnPointAuthoring::_visualSize);
  t.Field("_textDescription", &DroppedItemSpawnPointAuthoring::_textDescription);
  t.Field("_spawnPointType", &DroppedItemSpawnPointAuthoring::_spawnPointType);
  t.Field("_containerTemplateId", &DroppedItemSpawnPointAuthoring::_containerTemplateId);
  t.Field("_overrideInteractionCollider", &DroppedItemSpawnPointAuthoring::_overrideInteractionCollider);
  t.Field("_overrideInteractionColliderCenter", &DroppedItemSpawnPointAuthoring::_overrideInteractionColliderCenter);
  t.Field("_overrideInteractionColliderSize", &DroppedItemSpawnPointAuthoring::_overrideInteractionColliderSize);
  t.Field("_mainItemAutoRespawn", &DroppedItemSpawnPointAuthoring::_mainItemAutoRespawn);
}

// Returns what follows the last hyphen of the id, so an id ending in "-4f2a" gives "4f2a". Without
// a hyphen, rfind returns npos, adding 1 wraps it to 0, and the whole id is returned. Throws when
// the component has no SceneObjectAuthoring beside it.
static std::string GetIdTail(const engine::Component& component) {
  const auto* sceneObject = component.Find<SceneObjectAuthoring>();
  if (!sceneObject)
    throw engine::InvalidOperation("The object " + component.Object().Name() + " has no SceneObjectAuthoring");
  const std::string id = sceneObject->Id().ToString();
  return id.substr(id.rfind('-') + 1);
}

// For the map "Harbor" and an id ending in "-4f2a", the third child in the group "Docks" becomes
// "Harbor-Docks-Point-2-4f2a", while a point without a group and with the default area becomes
// "Harbor-CommonArea-4f2a". The index is the position among the siblings, so reordering them
// changes the name.
std::string DroppedItemSpawnPointAuthoring::MakeName(std::string_view map) const {
  const auto* group = Object().FindAbove<ItemSpawnPointGroupAuthoring>();
  const std::string place =
      group ? group->GroupName() + "-Point-" + std::to_string(Object().SiblingIndex()) : _areaName;
  return std::string(map) + "-" + place + "-" + GetIdTail(*this);
}

// Both failures, an unreadable template id and a missing SceneObjectAuthoring, leave before the
// first Add, so the object never ends up with half of its components. The visual size, the
// description and the area name aren't carried over.
void DroppedItemSpawnPointAuthoring::Convert(engine::ConvertContext& context) {
  const std::string& name = Object().Name();
  DroppedItemSpawnPoint point{.ItemSpawnPointName = name, .AutoRespawn = _mainItemAutoRespawn, .IsLegacy = _isLegacy};
  // A SoloItem point ignores a template id that is still filled in. A container type with an empty
  // id passes without an error and simply gets no container template.
  if (_spawnPointType != SpawnPointTypes::SoloItem && !_containerTemplateId.empty()) {
    point.ContainerTemplateId = core::UniqueId::Parse(_containerTemplateId);
    if (!point.ContainerTemplateId)
      return kLog.Error("Can't parse template id {TemplateId} on object {Name}", _containerTemplateId, name);
  }
  const auto* sceneObject = Object().Find<SceneObjectAuthoring>();
  if (!sceneObject) throw engine::InvalidOperation("The item spawn point " + name + " has no SceneObjectAuthoring");
  point.ItemSpawnPointId = sceneObject->Id();
  // The point is moved from here and must not be read afterwards.
  context.Add(std::move(point));
  // The component is added only when the override is on, so its flag is always true here.
  if (_overrideInteractionCollider)
    context.Add(
        OverrideInteractionCollider{true, _overrideInteractionColliderCenter, _overrideInteractionColliderSize});
}

void ItemSpawnPointGroupAuthoring::Describe(engine::TypeBuilder<ItemSpawnPointGroupAuthoring>& t) {
  t.Base<Component>();
  t.Field("_groupName", &ItemSpawnPointGroupAuthoring::_groupName);
}

// Follows the pattern of the points but without an index: the map "Harbor", the group "Docks" and
// an id ending in "-9c1e" give "Harbor-Docks-9c1e".
std::string ItemSpawnPointGroupAuthoring::MakeName(std::string_view map) const {
  return std::string(map) + "-" + _groupName + "-" + GetIdTail(*this);
}

void DroppedItemAuthoring::Describe(engine::TypeBuilder<DroppedItemAuthoring>& t) {
  t.Base<Component>().Mark(engine::Requires::kOnePerObject);
  t.Field("Id", &DroppedItemAuthoring::_id);
  t.Field("TemplateId", &DroppedItemAuthoring::_templateId);
  t.Field("PersonalForPlayerId", &DroppedItemAuthoring::_personalForPlayerId);
  t.Field("SpawnOptions", &DroppedItemAuthoring::_spawnOptions);
}
void DroppedItemAuthoring::Convert(engine::ConvertContext& context) {
  // The values are passed by position, so their order has to match what DroppedItem expects.
  context.Add(DroppedItem{_id, _templateId, _personalForPlayerId, _spawnOptions});
}

void OverrideInteractionColliderAuthoring::Describe(engine::TypeBuilder<OverrideInteractionColliderAuthoring>& t) {
  t.Base<Component>().Mark(engine::Requires::kOnePerObject);
  t.Field("Override", &OverrideInteractionColliderAuthoring::_override);
  t.Field("Center", &OverrideInteractionColliderAuthoring::_center);
  t.Field("Size", &OverrideInteractionColliderAuthoring::_size);
}
void OverrideInteractionColliderAuthoring::Convert(engine::ConvertContext& context) {
  // Added even when _override is false; readers have to check the flag, not just whether the
  // component exists.
  context.Add(OverrideInteractionCollider{_override, _center, _size});
}

void InEditorDroppedItemSpawnAuthoring::Describe(engine::TypeBuilder<InEditorDroppedItemSpawnAuthoring>& t) {
  t.Base<Component>();
  t.Field("TemplateId", &InEditorDroppedItemSpawnAuthoring::_templateId);
}
void InEditorDroppedItemSpawnAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(InEditorDroppedItemSpawn{_templateId});
}

}  // namespace battle
