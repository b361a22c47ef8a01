#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/scene/TemplateValues.h"

namespace engine {

// Makes the objects that a template or scene file describes, in the stages in which assets are loaded.
class TreeBuilder {
 public:
  // On a worker. Throws when the text is no such file.
  explicit TreeBuilder(AssetFile& file);

  // On the main thread, again and again as what it needs is loaded. True when all is built and every field set.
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
  std::vector<std::string> _nested;  // addresses of the templates that have to be there before anything is built
  bool _isBuilt = false;
  std::vector<std::unique_ptr<SceneObject>> _roots;
  TemplateIds _ids;
  TemplateMembers _members;
};

}  // namespace engine
