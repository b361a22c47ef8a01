/*
 * Gives the ids of map objects their text, their equality and their description for the engine's
 * type system. The text and the equality of a SceneObjectId both rely on those of the
 * ExitZoneIdentifier inside it. The Describe functions name values and fields one by one, and the
 * numbers passed to Key begin at 0 again in each type.
 */
#include "meta/guidance/SceneObjectId.h"

#include <tuple>

#include "engine/types/TypeBuilder.h"

namespace meta {

std::string ExitZoneIdentifier::ToString() const {
  // Nearest wins over the number: {true, 5} gives "Nearest", {false, 5} gives "5".
  return Nearest ? "Nearest" : std::to_string(ExitZoneId);
}

std::string SceneObjectId::ToString() const {
  switch (ObjectType) {
    case SceneObjectType::ExitZone:
      return "ExitZone-" + ExitZone.ToString();
    case SceneObjectType::Location:
      return "Location-" + std::to_string(LocationId);
    case SceneObjectType::ActiveObjectOnScene:
      return "ActiveObjectOnScene-" + std::to_string(ActiveObjectOnSceneId);
    case SceneObjectType::Item:
      return "Item-" + ItemId.ToString();
    // Spawn points end here too, as do numbers that the enum doesn't name.
    default:
      return "Undefined";
  }
}

bool operator==(const SceneObjectId& a, const SceneObjectId& b) {
  const auto key = [](const SceneObjectId& id) {
    // The tuple holds references, so no field is copied. Each listed field counts whatever the
    // kind: two ids of location 3 differ as soon as only one of them has its ItemId set.
    return std::tie(id.ObjectType, id.ExitZone, id.LocationId, id.ActiveObjectOnSceneId, id.ItemId, id.Personal,
                    id.Nearest);
  };
  return key(a) == key(b);
}

void Describe(engine::TypeBuilder<SceneObjectType>& t) {
  t.Value("Undefined", SceneObjectType::Undefined)
      .Value("ExitZone", SceneObjectType::ExitZone)
      .Value("Location", SceneObjectType::Location)
      .Value("ActiveObjectOnScene", SceneObjectType::ActiveObjectOnScene)
      .Value("Item", SceneObjectType::Item)
      .Value("BotSpawnPoint", SceneObjectType::BotSpawnPoint)
      .Value("ItemSpawnPoint", SceneObjectType::ItemSpawnPoint);
}

void ExitZoneIdentifier::Describe(engine::TypeBuilder<ExitZoneIdentifier>& t) {
  t.Field("Nearest", &ExitZoneIdentifier::Nearest).Key(0);
  t.Field("ExitZoneId", &ExitZoneIdentifier::ExitZoneId).Key(1);
}

void SceneObjectId::Describe(engine::TypeBuilder<SceneObjectId>& t) {
  t.Field("ObjectType", &SceneObjectId::ObjectType).Key(0);
  t.Field("ExitZone", &SceneObjectId::ExitZone).Key(1);
  t.Field("LocationId", &SceneObjectId::LocationId).Key(2);
  t.Field("ActiveObjectOnSceneId", &SceneObjectId::ActiveObjectOnSceneId).Key(3);
  // Has a key like the fields around it, but NotWritten keeps it out of files.
  t.Field("ItemId", &SceneObjectId::ItemId).Key(4).NotWritten();
  t.Field("BotSpawnPointId", &SceneObjectId::BotSpawnPointId).Key(5);
  t.Field("ItemSpawnPointId", &SceneObjectId::ItemSpawnPointId).Key(6);
  // No keys from here on: these are the fields that are never sent.
  t.Field("ItemFilter", &SceneObjectId::ItemFilter);
  t.Field("Personal", &SceneObjectId::Personal);
  t.Field("Nearest", &SceneObjectId::Nearest);
  t.Field("ItemInLocation", &SceneObjectId::ItemInLocation);
  t.Field("ItemLocationId", &SceneObjectId::ItemLocationId);
}

}  // namespace meta
