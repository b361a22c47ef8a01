#pragma once

namespace engine {
class SceneObject;
class Scope;
class Template;
}  // namespace engine

namespace battle::ObjectResolverUtils {

// Makes an instance below the parent. Its injectable components get the scope's services before anything else calls
// them. Null when one of them refuses its fields.
engine::SceneObject* Instantiate(engine::Scope& scope, const engine::Template& source, engine::SceneObject* parent);

}  // namespace battle::ObjectResolverUtils
