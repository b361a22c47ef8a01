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

// Hexagons along the edges of the screen, which flash up from the outermost ring inwards. It makes them as soon as its
// area has a size, and costs nothing between alerts.
class AlertGridAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(AlertGridAnimator)

  // Nothing happens while one is running, or before there is a grid.
  void StartAlert();

  float HexTileWidth() const { return 2 * _hexTileSize; }
  float HexTileHeight() const { return _hexTileSize * 1.7320508f; }
  // Whether that place is left free.
  bool IsCenterTile(int column, int row) const { return GetRootIndex(column, row) >= _bordersSize; }
  // The ring that a place belongs to; 0 is the outermost.
  int GetRootIndex(int column, int row) const;

  void OnUpdate() override;
  void OnDisable() override;

 private:
  struct Ring {
    engine::Ref<engine::CanvasGroup> group;
    std::vector<engine::Ref<engine::Image>> tiles;
    float velocity = 0;
    float value = 0;  // of its flash, up to the maximum
    float maximum = 0;
    bool isActive = false;
  };

  void TryGenerateGrid();
  void ShowRing(const Ring& ring) const;

  engine::AssetRef<engine::Template> _damageTileTemplate;  // an image
  engine::Ref<engine::RectTransform> _gridRoot;            // its first child has the group of the outermost ring
  engine::Ref<engine::Canvas> _canvas;                     // enabled during alerts
  float _gravity = -9.8f;                                  // what brings a flash to its end
  // Pairs of the least and the greatest value: how the outermost ring begins, and by which factors it goes on to the
  // next ones.
  engine::Vec2 _initialImpulseRange = {0.9f, 1};
  engine::Vec2 _initialImpulseMaxAmplitudeRange = {0.9f, 1};
  engine::Vec2 _propagationImpulseDecreaseRange = {0.6f, 0.8f};
  engine::Vec2 _propagationAmplitudeDecreaseRange = {0.6f, 0.8f};
  float _disabledTileChance = 0.05f;  // that a tile stays dark, for each ring from the outermost
  int _bordersSize = 3;               // rings
  float _hexTileSize = 0;             // from the middle to a corner

  std::vector<Ring> _rings;  // none before there is a grid
  int _columnCount = 0;
  int _rowCount = 0;
};

}  // namespace ui
