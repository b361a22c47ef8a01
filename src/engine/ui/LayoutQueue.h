#pragma once

#include <map>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// The layouts that have to be updated at the end of the frame, see Layout.h.
class LayoutQueue {
 public:
  void Mark(const SceneObject& object);
  // The object has changed since its last layout, so the next layout above it includes the object again. Layouts skip
  // unchanged objects: an added row costs the same however long its list is.
  static void MarkStale(const SceneObject& object);
  // Updates the layouts of the rectangle and of all objects below it.
  void Rebuild(RectTransform& root) { Rebuild(root, true); }
  // Updates all layouts that were marked so far.
  void Run();
  // Called at the end of the frame. Logs objects that are marked again in many frames, because their layout changes
  // itself each time.
  void FindRestless();
  // True while sizes are being set from above: groups with a changed size will be updated anyway.
  bool IsRebuilding() const { return _rebuilding > 0; }

 private:
  class Members;

  void Rebuild(RectTransform& root, bool isWhole);

  std::vector<Ref<RectTransform>> _marked;
  int _rebuilding = 0;
  std::map<int32_t, int> _restless;  // for each object, in how many successive frames it was still marked at the end
};

}  // namespace engine
