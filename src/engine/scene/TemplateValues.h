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

// What the ids of a file name.
using TemplateIds = std::unordered_map<std::string, AnyRef>;

// The rules of TemplateReader.h for single values, on top of the general JSON reader.
class TemplateValues final : public IJsonValueReader {
 public:
  // Without needs, which only the main thread has, all assets count as being loaded.
  TemplateValues(AssetNeeds* needs, const TemplateIds& ids) : _needs(needs), _ids(ids) {}

  // Throws a JsonError when the value doesn't fit. False when an asset in it is still being loaded: then it has to be
  // read again later.
  bool ReadField(const FieldInfo& field, void* object, const JsonNode& node);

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

// Members of a file that are to be set on fields, once all objects exist and the assets are there.
class TemplateMembers {
 public:
  explicit TemplateMembers(std::string file) : _file(std::move(file)) {}

  // The object starts there and is of exactly that type. `owner`, if any, is named by messages. The path may lead into
  // records: "size.x".
  void Add(const TypeInfo& type, void* object, const SceneObject* owner, std::string_view path, const JsonNode& node) {
    _members.push_back({&type, object, owner, std::string(path), node});
  }
  // Sets what can be set. True when nothing is left to wait for.
  bool Set(AssetNeeds& needs, const TemplateIds& ids) { return Set(TemplateValues(&needs, ids)); }
  // On a worker: sets what refers to nothing, and keeps the rest.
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

// The field of that name; one that a class declares anew comes before the inherited one.
const FieldInfo* FindTemplateField(const TypeInfo& type, std::string_view name);

}  // namespace engine
