#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/math/Color.h"
#include "engine/render/CanvasPicture.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RectTransform.h"

namespace engine {

class GraphicPainter;

// Whatever a canvas shows. Graphics lie in tree order, later ones on top, each in the rectangle of its object.
class Graphic : public Component {
 public:
  ENGINE_TYPE(Graphic)
  ~Graphic() override;

  const Color& GetColor() const { return _color; }
  void SetColor(const Color& color);
  float Alpha() const { return _color.a; }
  void SetAlpha(float alpha);
  // Multiplies the colour; for effects, which so need not know the colour. Cheaper to change, too.
  const Color& RendererColor() const { return _rendererColor; }
  void SetRendererColor(const Color& color);
  float RendererAlpha() const { return _rendererColor.a; }
  void SetRendererAlpha(float alpha);

  // None: the usual look.
  const AssetRef<Material>& GetMaterial() const { return _material; }
  void SetMaterial(AssetRef<Material> material);

  // Whether the pointer hits it or falls through. Transparent parts are hit, too.
  bool CanBeHit() const { return _canBeHit; }
  void SetCanBeHit(bool canBeHit);

  RectTransform& GetRect() const { return static_cast<RectTransform&>(GetTransform()); }

  // It has to be drawn anew: for effects, see IGraphicEffect.
  void MarkChanged() { _isChanged = true; }

  void OnEnable() override;
  void OnDisable() override;
  void OnRectChanged() override { MarkChanged(); }
  void OnAnimated() override;

 protected:
  // Draws it within its own space.
  virtual void Draw(GraphicPainter& painter) = 0;

 private:
  friend class CanvasTree;

  Color _color;
  Color _rendererColor;
  AssetRef<Material> _material;
  bool _canBeHit = true;
  bool _isChanged = true;
  bool _isTinted = true;  // only the renderer colour has changed
  std::vector<std::shared_ptr<CanvasPiece>> _pieces;
  size_t _pieceCount = 0;  // in use; the others are kept for their memory
};

// Changes the shape of the graphic on the same object each time it is drawn. Quads have their corners in the order
// bottom left, top left, top right, bottom right; positions are in the graphic's own space.
class IGraphicEffect {
 public:
  ENGINE_INTERFACE(IGraphicEffect)

  virtual void Change(const Graphic& graphic, std::span<CanvasVertex> vertices) = 0;
};

enum class ImageKind : uint8_t {
  Stretched,
  Sliced,  // the sprite's border keeps its size
  Filled   // a part of it, see FillMethod
};
enum class FillMethod : uint8_t { Horizontal, Vertical, Radial };
void Describe(TypeBuilder<ImageKind>& t);
void Describe(TypeBuilder<FillMethod>& t);

// A sprite over the whole rectangle; without one a plain colour.
class Image final : public Graphic, public ILayoutElement {
 public:
  ENGINE_TYPE(Image)

  const AssetRef<engine::Sprite>& GetSprite() const { return _sprite; }
  void SetSprite(AssetRef<engine::Sprite> sprite);
  ImageKind Kind() const { return _kind; }
  void SetKind(ImageKind kind);

  // Filled images show this part, 0 to 1: from the left, from the bottom, or clockwise from the top; reversed from the
  // other side.
  float FillAmount() const { return _fillAmount; }
  void SetFillAmount(float amount);
  void SetFill(FillMethod method, bool isReversed);

  // The sprite's own size.
  LayoutSizes Sizes(Axis axis) const override;

 protected:
  void Draw(GraphicPainter& painter) override;

 private:
  AssetRef<engine::Sprite> _sprite;
  ImageKind _kind = ImageKind::Stretched;
  FillMethod _fillMethod = FillMethod::Horizontal;
  bool _isFillReversed = false;
  float _fillAmount = 1;
};

// A texture, or a part of one: of render textures, for example.
class RawImage final : public Graphic {
 public:
  ENGINE_TYPE(RawImage)

  const AssetRef<engine::Texture>& GetTexture() const { return _texture; }
  void SetTexture(AssetRef<engine::Texture> texture);
  // As fractions of the texture; beyond 1 it repeats, if it does so at all.
  const Rect& UvRect() const { return _uvRect; }
  void SetUvRect(const Rect& rect);

 protected:
  void Draw(GraphicPainter& painter) override;

 private:
  AssetRef<engine::Texture> _texture;
  Rect _uvRect = {0, 0, 1, 1};
};

// A line through points of its own space.
class Polyline final : public Graphic {
 public:
  ENGINE_TYPE(Polyline)

  const std::vector<Vec2>& Points() const { return _points; }
  void SetPoints(std::vector<Vec2> points);
  float Thickness() const { return _thickness; }
  void SetThickness(float thickness);

 protected:
  void Draw(GraphicPainter& painter) override;

 private:
  std::vector<Vec2> _points;
  float _thickness = 2;
};

// Shows nothing, but the pointer hits it.
class NonDrawingGraphic final : public Graphic {
 public:
  ENGINE_TYPE(NonDrawingGraphic)

 protected:
  void Draw(GraphicPainter&) override {}
};

enum class GradientMode : uint8_t {
  Global,  // over all of the graphic
  Local    // over each quad of it: each letter of a label
};
enum class GradientDir : uint8_t { Vertical, Horizontal, DiagonalLeftToRight, DiagonalRightToLeft };
void Describe(TypeBuilder<GradientMode>& t);
void Describe(TypeBuilder<GradientDir>& t);

// Shades the graphic on the same object from one colour to another: from the top down, from left to right, from the
// upper left or from the upper right corner.
class GradientEffect final : public Component, public IGraphicEffect {
 public:
  ENGINE_TYPE(GradientEffect)

  GradientMode Mode() const { return _mode; }
  void SetMode(GradientMode mode);
  GradientDir Direction() const { return _direction; }
  void SetDirection(GradientDir direction);
  // Whether it replaces the graphic's colour or multiplies it.
  bool OverwritesColor() const { return _overwritesColor; }
  void SetOverwritesColor(bool overwrites);
  const Color& Vertex1() const { return _vertex1; }
  const Color& Vertex2() const { return _vertex2; }
  void SetColors(const Color& vertex1, const Color& vertex2);

  void Change(const Graphic& graphic, std::span<CanvasVertex> vertices) override;
  void OnEnable() override { MarkGraphic(); }
  void OnDisable() override { MarkGraphic(); }
  void OnAnimated() override { MarkGraphic(); }

 private:
  void MarkGraphic() const;
  void Shade(std::span<CanvasVertex> vertices) const;

  GradientMode _mode = GradientMode::Global;
  GradientDir _direction = GradientDir::Vertical;
  bool _overwritesColor = false;
  Color _vertex1;
  Color _vertex2 = {0, 0, 0, 1};
};

}  // namespace engine
