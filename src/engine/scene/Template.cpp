/*
 * Loads templates and scene files through a TreeBuilder that lives from Read until the Finish in
 * which Continue returns true. Its results must be taken before it is reset. A template needs a
 * single root and gets an id, whereas a scene file accepts a list of roots of any length.
 */
#include "engine/scene/Template.h"

#include "engine/scene/SceneFile.h"
#include "engine/scene/TreeBuilder.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Template::Describe(TypeBuilder<Template>& t) {
  t.Base<Asset>();
}

Template::Template() = default;
Template::~Template() = default;

void Template::Read(AssetFile& file) {
  _build = std::make_unique<TreeBuilder>(file);
}

void Template::Finish(AssetNeeds& needs) {
  if (!_build->Continue(needs)) return;
  std::vector<std::unique_ptr<SceneObject>> roots = _build->TakeRoots();
  // Thrown for an empty list as well as for two or more roots; _root isn't set then.
  if (roots.size() != 1) throw JsonError("a template has exactly one root");
  _root = std::move(roots[0]);
  _ids = _build->TakeIds();
  _build.reset();
  static int32_t lastId = 0;
  // Counts up before the assignment, so the first template gets 1 and 0 stays free for objects
  // without a template.
  _root->_templateId = ++lastId;
}

RefTarget* Template::FindId(std::string_view id) const {
  const auto found = _ids.find(std::string(id));
  return found == _ids.end() ? nullptr : found->second.Target();
}

void SceneFile::Describe(TypeBuilder<SceneFile>& t) {
  t.Base<Asset>().Mark(kNotShared);
}

SceneFile::SceneFile() = default;
SceneFile::~SceneFile() = default;

void SceneFile::Read(AssetFile& file) {
  _build = std::make_unique<TreeBuilder>(file);
}

void SceneFile::Finish(AssetNeeds& needs) {
  if (!_build->Continue(needs)) return;
  _roots = _build->TakeRoots();
  _build.reset();
}

}  // namespace engine
