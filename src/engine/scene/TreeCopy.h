#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

// Copies the described fields of an object and of all objects below. During its lifetime, each original knows its copy.
class TreeCopy {
 public:
  explicit TreeCopy(const SceneObject& source);
  TreeCopy(const TreeCopy&) = delete;
  TreeCopy& operator=(const TreeCopy&) = delete;
  ~TreeCopy();

  // The copy has no parent or scene yet, and OnFieldsSet wasn't called.
  std::unique_ptr<SceneObject> Take() { return std::move(_root); }
  // The copy of a referenced object; for an object outside of the tree, the same reference.
  static AnyRef CopyOf(const AnyRef& original) {
    const RefTarget* target = original.Target();
    return target && target->_copy ? AnyRef(target->_copy) : original;
  }

 private:
  std::unique_ptr<SceneObject> CopyObject(const SceneObject& source);

  std::vector<const SceneObject*> _originals;  // filled while _root is made
  std::unique_ptr<SceneObject> _root;
};

// Calls OnFieldsSet on all components of a new tree, parents first. An object whose component throws is destroyed.
// False when that is the root, which the caller has to destroy.
bool TellFieldsSet(SceneObject& root);

}  // namespace engine
