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

// Base class of everything that a canvas shows. A graphic fills its object's rectangle; later ones are on top.
class Graphic : public Component {
 public:
  ENGINE_TYPE(Graphic)
  ~Graphic() override;

  const Color& GetColor() const { return _color; }
  void SetColor(const Color& color);
  float Alpha() const { return _color.a; }
  void SetAlpha(float alpha);
  // Multiplied by the graphic's colour. For effects, which don't have to know that colour; also faster to change.
  const Color& RendererColor() const { return _rendererColor; }
  void SetRendererColor(const Color& color);
  float RendererAlpha() const { return _rendererColor.a; }
  void SetRendererAlpha(float alpha);

  // None: the default material.
  const AssetRef<Material>& GetMaterial() const { return _material; }
  void SetMaterial(AssetRef<Material> material);

  // Whether the pointer hits the graphic or passes through it. Transparent parts are hit, too.
  bool CanBeHit() const { return _canBeHit; }
  void SetCanBeHit(bool canBeHit);

  RectTransform& GetRect() const { return static_cast<RectTransform&>(GetTransform()); }

  // Makes the graphic draw itself again: for effects, see IGraphicEffect.
  void MarkChanged() { _isChanged = true; }

  void OnEnable() override;
  void OnDisable() override;
  void OnRectChanged() override { MarkChanged(); }
  void OnAnimated() override;

 protected:
  // Draws the graphic in its local space.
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
  size_t _pieceCount = 0;  // the used pieces; the others are kept for reuse
};

// Changes the shape of the graphic on the same object, each time that it is drawn. The corners of quads are in the
// order bottom left, top left, top right, bottom right; positions are in the graphic's local space.
class IGraphicEffect {
 public:
  ENGINE_INTERFACE(IGraphicEffect)

  virtual void Change(const Graphic& graphic, std::span<CanvasVertex> vertices) = 0;
};

enum class ImageKind : uint8_t {
  Stretched,
  Sliced,  // the sprite's border isn't stretched
  Filled   // shows a part, see FillMethod
};
enum class FillMethod : uint8_t { Horizontal, Vertical, Radial };
void Describe(TypeBuilder<ImageKind>& t);
void Describe(TypeBuilder<FillMethod>& t);

// Shows a sprite over the whole rectangle; without a sprite, a plain colour.
class Image final : public Graphic, public ILayoutElement {
 public:
  ENGINE_TYPE(Image)

  const AssetRef<engine::Sprite>& GetSprite() const { return _sprite; }
  void SetSprite(AssetRef<engine::Sprite> sprite);
  ImageKind Kind() const { return _kind; }
  void SetKind(ImageKind kind);

  // The visible part of a filled image, 0 to 1: from the left, from the bottom, or clockwise from the top; if reversed,
  // from the opposite side.
  float FillAmount() const { return _fillAmount; }
  void SetFillAmount(float amount);
  void SetFill(FillMethod method, bool isReversed);

  // The size of the sprite.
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

// Shows a texture or a part of it, such as a render texture.
class RawImage final : public Graphic {
 public:
  ENGINE_TYPE(RawImage)

  const AssetRef<engine::Texture>& GetTexture() const { return _texture; }
  void SetTexture(AssetRef<engine::Texture> texture);
  // In fractions of the texture; values above 1 repeat the texture, if it supports that.
  const Rect& UvRect() const { return _uvRect; }
  void SetUvRect(const Rect& rect);

 protected:
  void Draw(GraphicPainter& painter) override;

 private:
  AssetRef<engine::Texture> _texture;
  Rect _uvRect = {0, 0, 1, 1};
};

// A line through points in the graphic's local space.
class Polyline final : public Graphic {
 public:
  ENGINE_TYPE(Polyline)

  const std::vector<Vec2>& Points() const { return _points; }
  void SetPoints(std::vector<Vec2> points);

 protected:
  void Draw(GraphicPainter& painter) override;

 private:
  std::vector<Vec2> _points;
  float _thickness = 2;
};

// Shows nothing, but can be hit by the pointer.
class NonDrawingGraphic final : public Graphic {
 public:
  ENGINE_TYPE(NonDrawingGraphic)

 protected:
  void Draw(GraphicPainter&) override {}
};

enum class GradientMode : uint8_t {
  Global,  // over the whole graphic
  Local    // over each quad, such as the letters of a label
};
enum class GradientDir : uint8_t { Vertical, Horizontal, DiagonalLeftToRight, DiagonalRightToLeft };
void Describe(TypeBuilder<GradientMode>& t);
void Describe(TypeBuilder<GradientDir>& t);

// Adds a colour gradient to the graphic on the same object: from top to bottom, from left to right, or from the upper
// left or the upper right corner.
class GradientEffect final : public Component, public IGraphicEffect {
 public:
  ENGINE_TYPE(GradientEffect)

  GradientMode Mode() const { return _mode; }
  void SetMode(GradientMode mode);
  GradientDir Direction() const { return _direction; }
  void SetDirection(GradientDir direction);
  // Whether the gradient replaces the graphic's colour or is multiplied by it.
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
