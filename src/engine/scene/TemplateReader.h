#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/assets/Asset.h"
#include "engine/types/ValueKind.h"

// The text format of scenes, templates and settings. All values in the file are applied, even 0, false, "", [] and
// null; missing fields keep the constructor's value. A value that can't be applied is logged as an error with file,
// object and field, and its field keeps the default.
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
// Records may be written as lists of their fields in order ([0, 1] for a vector), rotations as 3 angles in degrees,
// colours as "#RRGGBBAA", maps as lists of pairs, localized texts as {"table": "Shop", "key": "opens-in", "vars":
// {"time": "?"}}, whose key may be a number. An object that starts with "$type" is read in the format of design data.

namespace engine {

class AssetService;
class JsonNode;

// A file with one described object: {"format": 1, "type": "ItemViewSettingsAsset", "_cellSize": 140, ...}. If it is
// loaded as a base class, the file decides the class. References to prototypes look like {"asset": ..., "ref": ...}.
class SettingsAsset : public Asset {
 public:
  ENGINE_TYPE(SettingsAsset)
  SettingsAsset();
  ~SettingsAsset() override;

 protected:
  // Called when all fields are set.
  virtual void OnFieldsSet() {}

  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;
  // For the Read functions of large files: sets all fields without references on the worker thread. The types of these
  // fields must be usable on any thread, such as numbers and texts.
  void SetPlainFields();

 private:
  friend void AddSceneAssets(AssetService& service);
  struct Build;

  static std::shared_ptr<Asset> Make(const TypeInfo& wanted, AssetFile& file);
  std::unique_ptr<Build> _build;
};

// Sets the function that reads values of a type, such as curves. It throws a JsonError for an invalid value. Call it in
// the library's Register function.
void AddTemplateValue(const ValueKind& kind, std::function<void(const JsonNode& node, void* value)> read);
template <class T>
void AddTemplateValue(void (*read)(const JsonNode& node, T& value)) {
  AddTemplateValue(valueKind<T>, [read](const JsonNode& node, void* value) { read(node, *static_cast<T*>(value)); });
}

}  // namespace engine
