#pragma once

namespace engine {
class SceneObject;
class Scope;
class Template;
}  // namespace engine

namespace battle::ObjectResolverUtils {

// Makes an instance below the parent. Injectable components get their services from the scope before their other
// functions are called. Null when a component refuses its fields.
engine::SceneObject* Instantiate(engine::Scope& scope, const engine::Template& source, engine::SceneObject* parent);

}  // namespace battle::ObjectResolverUtils
