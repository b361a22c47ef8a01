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
  void Rebuild(RectTransform& root);
  // Updates all layouts that were marked so far.
  void Run();
  // Called at the end of the frame. Logs objects that are marked again in many frames, because their layout changes
  // itself each time.
  void FindRestless();
  // True while sizes are being set from above: groups with a changed size will be updated anyway.
  bool IsRebuilding() const { return _rebuilding > 0; }

 private:
  std::vector<Ref<RectTransform>> _marked;
  int _rebuilding = 0;
  std::map<int32_t, int> _restless;  // for each object, in how many successive frames it was still marked at the end
};

}  // namespace engine
