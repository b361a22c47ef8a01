#pragma once

#include <map>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// The layouts that wait for the end of the frame, see Layout.h.
class LayoutQueue {
 public:
  void Mark(const SceneObject& object);
  // Something about the object is other than its layout left it: the next layout above it looks at it again. Layouts
  // pass over all else, so that a row more in a list costs the same however long the list is.
  static void MarkStale(const SceneObject& object);
  // The rectangle and all below it.
  void Rebuild(RectTransform& root) { Rebuild(root, true); }
  // Works out what was marked up to now.
  void Run();
  // Called at the frame's end. Complains about objects that were marked again and again: something in their layout
  // changes it each time.
  void FindRestless();
  // Sizes are being set from above: groups that get another one will be worked out anyway.
  bool IsRebuilding() const { return _rebuilding > 0; }

 private:
  class Members;

  void Rebuild(RectTransform& root, bool isWhole);

  std::vector<Ref<RectTransform>> _marked;
  int _rebuilding = 0;
  std::map<int32_t, int> _restless;  // in how many frames on end objects were still marked at the end
};

}  // namespace engine
