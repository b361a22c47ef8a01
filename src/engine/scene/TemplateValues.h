#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/scene/Ref.h"
#include "engine/serial/Json.h"
#include "engine/serial/JsonTree.h"

namespace engine {

class SceneObject;

// The objects and components of a file by their ids.
using TemplateIds = std::unordered_map<std::string, AnyRef>;

// Reads single values in the format of TemplateReader.h, in addition to the general JSON reader.
class TemplateValues final : public IJsonValueReader {
 public:
  // `needs` only exists on the main thread; without it, all assets count as not loaded.
  TemplateValues(AssetNeeds* needs, const TemplateIds& ids) : _needs(needs), _ids(ids) {}

  // Throws a JsonError for an invalid value. False when the value contains an asset that is still being loaded: then
  // call it again later.
  bool ReadField(const FieldInfo& field, void* object, const JsonNode& node);
  // Whether the last value that was read, valid or not, contains such an asset.
  bool IsPending() const { return _isPending; }

  bool Read(const ValueKind& kind, void* value, const JsonNode& node) override;

 private:
  void ReadAny(const ValueKind& kind, void* value, const JsonNode& node);
  void ReadReference(AnyRef& ref, const TypeInfo& wanted, const JsonNode& node);
  void ReadAsset(AnyAssetRef& ref, const TypeInfo& wanted, const JsonNode& node);
  void ReadCall(const JsonNode& node, void* value);
  bool ReadRecord(const TypeInfo& type, void* value, const JsonNode& node);
  AnyAssetRef GetAsset(const JsonNode& address, const TypeInfo& type);

  AssetNeeds* _needs;
  const TemplateIds& _ids;
  bool _isPending = false;
};

// Values of a file that have to be set when all objects exist and the assets are loaded.
class TemplateMembers {
 public:
  explicit TemplateMembers(std::string file) : _file(std::move(file)) {}

  // `object` is the start of an object of exactly that type. `owner` is used in messages and may be null. The path may
  // lead into records: "size.x".
  void Add(const TypeInfo& type, void* object, const SceneObject* owner, std::string_view path, const JsonNode& node) {
    _members.push_back({&type, object, owner, std::string(path), node});
  }
  // Sets all values whose assets are loaded. True when no values are left.
  bool Set(AssetNeeds& needs, const TemplateIds& ids) { return Set(TemplateValues(&needs, ids)); }
  // For worker threads: sets the values without references, and keeps the others.
  void SetPlain() { Set(TemplateValues(nullptr, {})); }

  void LogError(const SceneObject* owner, std::string_view field, std::string_view reason) const;

 private:
  struct Member {
    const TypeInfo* type;
    void* object;
    const SceneObject* owner;
    std::string path;
    JsonNode node;
  };

  bool Set(TemplateValues values);
  bool Set(const Member& member, TemplateValues& values) const;

  std::string _file;
  std::vector<Member> _members;
};

// The field with that name. If a class declares it again, returns that one instead of the inherited field.
const FieldInfo* FindTemplateField(const TypeInfo& type, std::string_view name);

}  // namespace engine
