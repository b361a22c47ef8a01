#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/base/FunctionRef.h"
#include "engine/render/CanvasPicture.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// All objects that one canvas shows, as flat lists in the order of the tree, so that frames without changes and pointer
// queries are fast. Objects report changes of the tree; their movements are found by comparing poses.
//
// What lies below a mask without any visible part is left alone until the mask comes into view, and so are whole runs
// of such masks. So a long list scrolls as fast as a short one when each of its rows has a RectMask.
class CanvasTree {
 public:
  explicit CanvasTree(Canvas& canvas);
  CanvasTree(const CanvasTree&) = delete;
  CanvasTree& operator=(const CanvasTree&) = delete;
  ~CanvasTree();

  // All returns the trees in the order of their creation, InOrder in drawing order, the topmost last.
  static const std::vector<CanvasTree*>& All();
  static std::vector<CanvasTree*> InOrder();

  Canvas& GetCanvas() const { return _canvas; }

  // Call it when objects were added, removed or reordered, or when their components have changed.
  void MarkStale() { _isStale = true; }
  // Call it for changes of alphas, masks, or input settings.
  void MarkLook() { _isLookStale = true; }
  // Call it before the rectangle leaves the tree.
  void Forget(RectTransform& rect);

  // Updates the picture of the canvas.
  void Draw();

  // Calls f for the graphics under a point of the screen, the topmost first, until it returns true.
  bool Hit(Vec2 point, FunctionRef<bool(Graphic&)> f);

 private:
  struct Node {
    Transform* transform;
    RectTransform* rect;  // the object's rectangle, if it has one
    uint32_t above;       // the index of the parent
    uint32_t mask = 0;    // an index in _masks
    uint32_t end = 0;     // the index after the last node below this one
    // The values at the last check:
    Vec3 position;
    Quat rotation;
    Vec3 scale;
    Mat4 matrix;  // from the object's space to the canvas's
    float alpha = 1;
    bool blocksPointer = true;
    bool receivesInput = true;
    bool isKnown = false;      // the values above are set
    bool isMoved = false;      // moved since the previous check
    bool isTurned = false;     // also turned or scaled
    bool isRedrawn = false;    // turned or scaled since the last drawing
    bool isRelooked = false;   // alpha or mask has changed since the last drawing
    bool isOutOfView = false;  // the node's own mask has no visible part
    bool isLost = false;       // the matrix is out of date, since the node's run was out of view
    uint32_t run = 0;          // an index in _runs for the first node of a run, else 0
    Vec3 step;                 // the way moved since the previous check
    Vec3 shift;                // the way moved since the last drawing
  };
  struct Mask {
    Rect area;
    Vec2 softness;
    bool isChanged = false;

    bool IsLike(const Mask& other) const { return area == other.area && softness == other.softness; }
  };
  // Neighbours below one parent that all have a mask, as rows of a masked list: while none is in view, they cost no
  // more than one.
  struct Run {
    uint32_t end = 0;                     // the index after the last node of the run, and of what lies below it
    Rect bounds;                          // the masks together, in the parent's space
    std::optional<uint32_t> seenChanges;  // the parent's ChildChanges for these bounds
    bool isOutOfView = false;
  };
  struct Shown {
    Graphic* graphic;
    uint32_t node;
  };
  struct HitArea {
    Rect bounds;     // the bounds within all masks
    uint32_t shown;  // an index in _shown
  };

  void Gather();
  void Gather(SceneObject& object, uint32_t above);
  // Searches for changes.
  void Refresh();
  void RefreshMask(const Node& node, uint32_t above);
  void GatherRuns(uint32_t parent);
  // Finds out whether the run that begins with the node is out of view.
  void RefreshRun(uint32_t first);
  // The next node to look at: what is below masks out of view is left out.
  uint32_t Next(uint32_t node) const {
    const Run& run = _runs[_nodes[node].run];
    if (run.isOutOfView) return run.end;
    return _nodes[node].isOutOfView ? _nodes[node].end : node + 1;
  }
  void FindShown();
  void RefreshLook(Node& node, const Node& above);
  void FindAreas();
  bool DrawGraphics();
  void Redraw(Graphic& graphic, const Node& node);
  void Relook(Graphic& graphic, const Node& node) const;
  static void Shift(Graphic& graphic, Vec3 way);

  Canvas& _canvas;
  CanvasPicture _picture;
  std::vector<Node> _nodes;        // parents before children
  std::vector<Node> _nodesBefore;  // while they are gathered anew
  std::vector<Mask> _masksBefore;
  std::vector<Mask> _masks;                      // the first one stands for none
  std::vector<Run> _runs = std::vector<Run>(1);  // the first one stands for none
  std::vector<Shown> _shown;                     // without what is below a mask out of view
  std::vector<HitArea> _areas;
  bool _isStale = true;
  bool _isLookStale = true;
  bool _areAreasStale = true;
  bool _isViewStale = true;
  bool _arePiecesStale = true;
  bool _hasNews = false;      // a node has to be drawn or checked again
  uint64_t _seenChanges = 0;  // the value of Transform::Changes at the last check
  uint32_t _seenAtlases = 0;
};

}  // namespace engine
