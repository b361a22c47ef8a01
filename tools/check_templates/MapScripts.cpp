// Objects that the scripts of maps name by number, and that no scene of these maps has. In a raid, nothing tells so.

#include <cstdio>

#include "Design.h"
#include "core/scripting/Properties.h"
#include "engine/files/Files.h"
#include "engine/serial/Json.h"
#include "engine/serial/JsonTree.h"
#include "engine/types/TypeRegistry.h"

namespace {

using Numbers = std::set<int32_t>;

// Returns an empty list for a file that is no JSON: the checks before this one tell so.
engine::JsonTree Read(const std::string& folder, const std::string& file) {
  try {
    return engine::JsonTree(engine::ReadText(folder, file).value_or("[]"));
  } catch (const engine::JsonError&) {
    return engine::JsonTree("[]");
  }
}
std::vector<engine::JsonNode> ElementsOf(const engine::JsonNode& node, std::string_view member) {
  const std::optional<engine::JsonNode> list = node.Find(member);
  return list ? list->Elements() : std::vector<engine::JsonNode>();
}
std::string TextOf(const engine::JsonNode& node, std::string_view member) {
  const std::optional<engine::JsonNode> text = node.Find(member);
  return std::string(text ? text->AsText().value_or("") : "");
}
int32_t NumberOf(const engine::JsonNode& node, std::string_view member) {
  const std::optional<engine::JsonNode> number = node.Find(member);
  return static_cast<int32_t>(number ? number->AsInt64().value_or(0) : 0);
}

// Adds the numbers of all objects that a part of a script names.
void AddNamed(const engine::JsonNode& node, Numbers& named) {
  const engine::TypeInfo* type =
      engine::TypeRegistry::Shared().FindById(static_cast<uint16_t>(NumberOf(node, "$type")));
  if (type == &core::ActiveObjectOnSceneIdProperty::StaticType()) named.insert(NumberOf(node, "Value"));
  named.insert(NumberOf(node, "ActiveObjectOnSceneId"));
  for (const engine::JsonMember& member : node.Members()) AddNamed(member.value, named);
  for (const engine::JsonNode& element : node.Elements()) AddNamed(element, named);
}

// The objects in all scenes of each map, by the map's id.
std::map<int32_t, Numbers> FindObjectsOfMaps(const std::string& folder, const ObjectNumbers& objects) {
  std::map<int32_t, Numbers> found;
  const engine::JsonTree scenes = Read(folder, "Storages/SceneDescriptionsContainer.asset.json");
  for (const engine::JsonNode& map : ElementsOf(scenes.Root(), "_descriptions")) {
    std::vector<engine::JsonNode> files = ElementsOf(map, "AdditionalScenes");
    if (const auto main = map.Find("MainScene")) files.push_back(*main);
    for (const engine::JsonNode& file : files)
      if (const auto scene = objects.find(TextOf(file, "Name")); scene != objects.end())
        found[NumberOf(map, "Id")].insert(scene->second.begin(), scene->second.end());
  }
  return found;
}

}  // namespace

int CheckMapScripts(const std::string& folder, const ObjectNumbers& objects) {
  std::map<int32_t, Numbers> ofMaps = FindObjectsOfMaps(folder, objects);
  std::map<std::string, Numbers> named, existing;  // by the script's id
  const engine::JsonTree maps = Read(folder, "Repositories/maps_settings.json");
  for (const engine::JsonNode& map : maps.Root().Elements()) {
    for (const engine::JsonNode& script : ElementsOf(map, "Scripts")) {
      const std::string id = TextOf(script, "Script");
      AddNamed(script, named[id]);
      existing[id].merge(Numbers(ofMaps[NumberOf(map, "MapId")]));
    }
  }
  int errors = 0;
  const engine::JsonTree scripts = Read(folder, "Repositories/game_behavior_scripts.json");
  for (const engine::JsonNode& script : scripts.Root().Elements()) {
    const std::string id = TextOf(script, "Id");
    if (!named.contains(id)) continue;
    AddNamed(script, named[id]);
    for (const int32_t number : named[id]) {
      if (number == 0 || existing[id].contains(number)) continue;
      ++errors;
      std::printf("Script %s: none of its maps has an object %d\n", TextOf(script, "Name").c_str(), number);
    }
  }
  return errors;
}
