#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/scene/TemplateValues.h"

namespace engine {

// Makes the objects of a template or scene file, in the stages in which assets are loaded.
class TreeBuilder {
 public:
  // Call it on a worker thread. Throws for an invalid file.
  explicit TreeBuilder(AssetFile& file);

  // Call it on the main thread, again after each loaded asset. True when the tree is complete and every field is set.
  bool Continue(AssetNeeds& needs);

  std::vector<std::unique_ptr<SceneObject>> TakeRoots() { return std::move(_roots); }
  TemplateIds TakeIds() { return std::move(_ids); }

 private:
  void Gather(const JsonNode& object, int depth);
  void Build(const JsonNode& node, SceneObject* parent, AssetNeeds& needs);
  std::unique_ptr<SceneObject> MakeObject(const JsonNode& node, std::string_view id);
  std::unique_ptr<SceneObject> MakeNested(const JsonNode& node, std::string_view id, AssetNeeds& needs);
  void ReadPlace(SceneObject& object, const JsonNode& node);
  void ReadComponent(SceneObject& object, const JsonNode& node);
  void ReadOverride(const TemplateIds& ids, const SceneObject& root, const JsonMember& member);
  void SetId(std::string id, const RefTarget& target);
  void CheckMarks(const SceneObject& object) const;

  std::string _file;
  JsonTree _tree;
  std::vector<std::string> _nested;  // addresses of nested templates, which have to be loaded first
  bool _isBuilt = false;
  std::vector<std::unique_ptr<SceneObject>> _roots;
  TemplateIds _ids;
  TemplateMembers _members;
};

}  // namespace engine
