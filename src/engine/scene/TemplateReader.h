#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/Asset.h"
#include "engine/types/ValueKind.h"

// The text form of scenes, templates and settings. What a file has is applied, 0, false, "", [] and null included; what
// it leaves out keeps the constructor's value. What can't be applied is logged as an Error with file, object and field,
// and leaves the default.
//
//   { "format": 1, "objects": [ { "id": "cell", "name": "ItemCell", "layer": "UI",
//     "rect": { "anchorMin": [0, 1], "anchorMax": [0, 1], "size": [140, 140] },
//     "components": [
//       { "id": "view", "type": "ItemView", "_spacing": 0, "_nameLabel": {"ref": "name"},
//         "_settings": {"asset": "UI/ItemViewSettings"} },
//       { "type": "Button", "_onClick": [ {"ref": "view", "call": "PlayClickSound"} ] } ],
//     "children": [
//       { "id": "name", "name": "Name", "rect": {}, "components": [ {"type": "Label", "fontSize": 28} ] },
//       { "id": "ok", "template": "UI/Button", "set": {"label.text": "OK"} } ] } ] }
//
// Records may be written as lists of their fields in order ([0, 1] for a vector), rotations as 3 degrees, colours as
// "#RRGGBBAA", maps as lists of pairs, localized texts as {"table": "Shop", "key": "opens-in", "vars": {"time": "?"}},
// whose key may be a number. An object that starts with "$type" is read by the rules of design data.

namespace engine {

class AssetService;
class JsonNode;

// A file of one described object: {"format": 1, "type": "ItemViewSettingsAsset", "_cellSize": 140, ...}. Asked for as a
// base class, it becomes what the file says. References to scene objects mean prototypes: {"asset": ..., "ref": ...}.
class SettingsAsset : public Asset {
 public:
  ENGINE_TYPE(SettingsAsset)
  SettingsAsset();
  ~SettingsAsset() override;

 protected:
  // All fields are set.
  virtual void OnFieldsSet() {}

  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;
  // For Read functions of big files: sets all fields that refer to nothing on the worker already. Those must be of
  // kinds that any thread can make, such as numbers and texts.
  void SetPlainFields();

 private:
  friend void AddSceneAssets(AssetService& service);
  struct Build;

  static std::shared_ptr<Asset> Make(const TypeInfo& wanted, AssetFile& file);
  std::unique_ptr<Build> _build;
};

// Has a kind of value read by its library's own rules, such as curves. The function throws a JsonError for what it
// can't read. Called by the library's Register function.
void AddTemplateValue(const ValueKind& kind, std::function<void(const JsonNode& node, void* value)> read);
template <class T>
void AddTemplateValue(void (*read)(const JsonNode& node, T& value)) {
  AddTemplateValue(valueKind<T>, [read](const JsonNode& node, void* value) { read(node, *static_cast<T*>(value)); });
}

}  // namespace engine
