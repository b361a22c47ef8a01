#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/render/DeviceSlot.h"

namespace engine {

// Alpha has one byte per pixel and is drawn as white, for glyphs and the like.
enum class TextureFormat : uint8_t { Rgba, Alpha };

// A picture for materials and canvases: a packed file, or made and changed by code. Rows are from the bottom up.
// Without a graphics card only its size is loaded.
class Texture : public Asset {
 public:
  ENGINE_TYPE(Texture)
  Texture() = default;  // for loading from a file
  // Makes a transparent texture, which is clamped at its edges and smooth.
  Texture(int width, int height, TextureFormat format = TextureFormat::Rgba);
  ~Texture() override;

  int Width() const { return _width; }
  int Height() const { return _height; }
  TextureFormat Format() const { return _format; }
  int BytesPerPixel() const { return _format == TextureFormat::Rgba ? 4 : 1; }

  // IsRepeated: the picture repeats beyond its edges, otherwise these continue. IsSmooth: pixels are interpolated.
  bool IsRepeated() const { return _isRepeated; }
  bool IsSmooth() const { return _isSmooth; }
  void SetRepeated(bool repeated) { _isRepeated = repeated; }
  void SetSmooth(bool smooth) { _isSmooth = smooth; }
  // Whether the colours are already multiplied by their opacity, as in textures that cameras have drawn.
  bool IsPremultiplied() const { return _isPremultiplied; }
  void SetPremultiplied(bool premultiplied) { _isPremultiplied = premultiplied; }

  // Replaces a rectangle of a texture made by code. `pixels` has its rows. Throws when the rectangle doesn't fit.
  void Write(int x, int y, int width, int height, std::span<const uint8_t> pixels);

  // --- For renderers

  std::span<const uint8_t> Pixels() const { return _pixels; }
  uint32_t Version() const { return _version; }
  // The rows that have changed since the last call: the first one, and the one after the last.
  std::pair<int, int> TakeChangedRows() const { return std::exchange(_changedRows, {0, 0}); }
  // Frees the memory of a texture from a file when the graphics card has a copy. Does nothing if code made the texture.
  void DropPixels() const;
  DeviceSlot& Device() const { return _device; }

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;
  // Throws for a size out of range.
  void SetSize(int width, int height);

 private:
  int _width = 0;
  int _height = 0;
  TextureFormat _format = TextureFormat::Rgba;
  bool _isRepeated = false;
  bool _isSmooth = true;
  bool _isPremultiplied = false;
  mutable std::vector<uint8_t> _pixels;
  mutable std::pair<int, int> _changedRows = {0, 0};
  uint32_t _version = 1;
  mutable DeviceSlot _device;
};

}  // namespace engine
