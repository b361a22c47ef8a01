#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

// Copies an object with all below it, through the described fields. While this lives, each original knows its copy.
class TreeCopy {
 public:
  explicit TreeCopy(const SceneObject& source);
  TreeCopy(const TreeCopy&) = delete;
  TreeCopy& operator=(const TreeCopy&) = delete;
  ~TreeCopy();

  // The copy belongs to no parent or scene yet, and its components know nothing of their fields.
  std::unique_ptr<SceneObject> Take() { return std::move(_root); }
  // What stands for it in the copy; the same for what lies outside.
  static AnyRef CopyOf(const AnyRef& original) {
    const RefTarget* target = original.Target();
    return target && target->_copy ? AnyRef(target->_copy) : original;
  }

 private:
  std::unique_ptr<SceneObject> CopyObject(const SceneObject& source);

  std::vector<const SceneObject*> _originals;  // filled while the root is made
  std::unique_ptr<SceneObject> _root;
};

// Calls OnFieldsSet on all components of a new tree, parents first. An object where one throws is destroyed; false when
// that is the root, which is left to the caller.
bool TellFieldsSet(SceneObject& root);

}  // namespace engine
