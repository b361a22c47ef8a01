#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/render/DeviceSlot.h"

namespace engine {

// Alpha has one byte a pixel and counts as white: glyphs, for example.
enum class TextureFormat : uint8_t { Rgba, Alpha };

// A picture that materials and canvases show: a packed file, or made and changed by code. Rows go from the bottom up.
// Without a graphics card only its size is loaded.
class Texture : public Asset {
 public:
  ENGINE_TYPE(Texture)
  Texture() = default;  // to be loaded
  // All zeros, clamped at its edges and smooth.
  Texture(int width, int height, TextureFormat format = TextureFormat::Rgba);
  ~Texture() override;

  int Width() const { return _width; }
  int Height() const { return _height; }
  TextureFormat Format() const { return _format; }
  int BytesPerPixel() const { return _format == TextureFormat::Rgba ? 4 : 1; }

  // Whether the picture repeats beyond its edges or these go on, and whether pixels blend into each other.
  bool IsRepeated() const { return _isRepeated; }
  bool IsSmooth() const { return _isSmooth; }
  void SetRepeated(bool repeated) { _isRepeated = repeated; }
  void SetSmooth(bool smooth) { _isSmooth = smooth; }
  // Whether the colours are multiplied by their opacity already, as those of drawn pictures are.
  bool IsPremultiplied() const { return _isPremultiplied; }
  void SetPremultiplied(bool premultiplied) { _isPremultiplied = premultiplied; }

  // Replaces a rectangle of a texture made by code. The bytes are those of its rows. Throws when it doesn't fit.
  void Write(int x, int y, int width, int height, std::span<const uint8_t> pixels);

  // --- For renderers

  std::span<const uint8_t> Pixels() const { return _pixels; }
  uint32_t Version() const { return _version; }
  // The rows written since it was asked last: first and one past the last.
  std::pair<int, int> TakeChangedRows() const { return std::exchange(_changedRows, {0, 0}); }
  // The card has what was loaded from a file: the memory is free again. Has no effect on those made by code.
  void DropPixels() const;
  DeviceSlot& Device() const { return _device; }

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;
  // Throws when it is out of range.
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
