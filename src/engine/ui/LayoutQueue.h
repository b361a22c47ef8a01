#pragma once

#include <set>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// The layouts that wait for the end of the frame, see Layout.h.
class LayoutQueue {
 public:
  void Mark(const SceneObject& object);
  void Rebuild(RectTransform& root);
  // What changes while it works gets one more turn; the rest waits for the next call.
  void Run();
  // Sizes are being set from above: groups that get another one will be worked out anyway.
  bool IsRebuilding() const { return _rebuilding > 0; }

 private:
  std::vector<Ref<RectTransform>> _marked;
  int _rebuilding = 0;
  std::set<int32_t> _restless;  // objects that were complained about
};

}  // namespace engine
