#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/FunctionRef.h"
#include "engine/render/CanvasPicture.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// All that one canvas shows, as flat lists in tree order, so that a frame without changes costs next to nothing and the
// pointer finds its way quickly. Objects tell when the tree itself changes; that they have moved is found by looking.
class CanvasTree {
 public:
  explicit CanvasTree(Canvas& canvas);
  CanvasTree(const CanvasTree&) = delete;
  CanvasTree& operator=(const CanvasTree&) = delete;
  ~CanvasTree();

  // Those of all canvases, in the order in which they were made; and as they are drawn, the topmost last.
  static const std::vector<CanvasTree*>& All();
  static std::vector<CanvasTree*> InOrder();

  Canvas& GetCanvas() const { return _canvas; }

  // Other objects, or other parts of them.
  void MarkStale() { _isStale = true; }
  // Alphas, masks, or what can be hit.
  void MarkLook() { _isLookStale = true; }
  // The rectangle is about to leave the tree.
  void Forget(RectTransform& rect);

  // Brings the picture up to date.
  void Draw();

  // Calls f for the graphics under a point of the screen, topmost first, until it answers true.
  bool Hit(Vec2 point, FunctionRef<bool(Graphic&)> f);

 private:
  struct Node {
    Transform* transform;
    RectTransform* rect;  // the same, if it is one
    uint32_t above;       // place of the parent
    uint32_t mask = 0;    // place in _masks
    // As they were looked at last.
    Vec3 position;
    Quat rotation;
    Vec3 scale;
    Mat4 matrix;  // from its space to the canvas's
    float alpha = 1;
    bool blocksPointer = true;
    bool receivesInput = true;
    bool isKnown = false;     // the values above were read
    bool isMoved = false;     // in this look
    bool isRedrawn = false;   // turned or scaled since it was drawn last
    bool isRelooked = false;  // alpha or mask changed since
    Vec3 shift;               // how far it has moved since, unturned
  };
  struct Mask {
    Rect area;
    Vec2 softness;
    bool isChanged = false;

    bool IsLike(const Mask& other) const { return area == other.area && softness == other.softness; }
  };
  struct Shown {
    Graphic* graphic;
    uint32_t node;
  };
  struct HitArea {
    Rect bounds;  // what masks leave of it
    uint32_t shown;
  };

  void Gather();
  void Gather(SceneObject& object, uint32_t above);
  // Looks for what has changed.
  void Refresh();
  void RefreshMask(const Node& node, uint32_t above);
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
  std::vector<Mask> _masks;  // the first one stands for none
  std::vector<Shown> _shown;
  std::vector<HitArea> _areas;
  bool _isStale = true;
  bool _isLookStale = true;
  bool _areAreasStale = true;
  bool _arePiecesStale = true;
  bool _hasNews = false;      // a node is to be drawn or looked at again
  uint64_t _seenChanges = 0;  // of transforms
  uint32_t _seenAtlases = 0;
};

}  // namespace engine
