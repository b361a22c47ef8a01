#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"

namespace engine {
class Canvas;
class CanvasGroup;
class Image;
class RectTransform;
}  // namespace engine

namespace ui {

// Hexagons along the edges of the screen, which flash from the outermost ring inwards. The component creates them as
// soon as its area has a size, and costs nothing between alerts.
class AlertGridAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(AlertGridAnimator)

  // Does nothing while an alert is running, or before the hexagons exist.
  void StartAlert();

  float HexTileWidth() const { return 2 * _hexTileSize; }
  float HexTileHeight() const { return _hexTileSize * 1.7320508f; }
  // Whether this place of the grid has no hexagon.
  bool IsCenterTile(int column, int row) const { return GetRootIndex(column, row) >= _bordersSize; }
  // The ring of a place in the grid; 0 is the outermost.
  int GetRootIndex(int column, int row) const;

  void OnUpdate() override;
  void OnDisable() override;

 private:
  struct Ring {
    engine::Ref<engine::CanvasGroup> group;
    std::vector<engine::Ref<engine::Image>> tiles;
    float velocity = 0;
    float value = 0;  // the brightness of the tile's flash, up to the maximum
    float maximum = 0;
    bool isActive = false;
  };

  void MakeRings();
  void TryGenerateGrid();  // does nothing while the area keeps its size
  void ShowRing(const Ring& ring) const;

  engine::AssetRef<engine::Template> _damageTileTemplate;  // the template of a hexagon, which is an image
  engine::Ref<engine::RectTransform> _gridRoot;            // the first child contains the outermost ring
  engine::Ref<engine::Canvas> _canvas;                     // enabled during alerts
  float _gravity = -9.8f;                                  // slows each flash down, and ends it
  // Ranges from the smallest to the greatest value: for the speed with which the outermost ring begins to flash, and
  // for the factors from each ring to the next.
  engine::Vec2 _initialImpulseRange = {0.9f, 1};
  engine::Vec2 _initialImpulseMaxAmplitudeRange = {0.9f, 1};
  engine::Vec2 _propagationImpulseDecreaseRange = {0.6f, 0.8f};
  engine::Vec2 _propagationAmplitudeDecreaseRange = {0.6f, 0.8f};
  float _disabledTileChance = 0.05f;  // the chance that a tile stays dark, for each ring from the outermost
  int _bordersSize = 3;               // the number of rings
  float _hexTileSize = 0;             // from the middle of a hexagon to a corner

  std::vector<Ring> _rings;  // empty before the hexagons exist
  engine::Vec2 _gridSize;    // for which the hexagons were made
  int _columnCount = 0;
  int _rowCount = 0;
};

}  // namespace ui
