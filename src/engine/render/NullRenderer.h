#pragma once

#include <string>
#include <vector>

#include "engine/render/IRenderer.h"

namespace engine {

// A renderer that draws nothing: for servers, and for tests, which can check what it was asked to draw.
class NullRenderer final : public IRenderer {
 public:
  // With `isRecording`, it gets all pictures, like a renderer that draws them.
  explicit NullRenderer(bool isRecording = false) : IRenderer(isRecording) {}
  // With false, it still gets the pictures, but no longer writes them down: for measurements.
  void SetRecording(bool isRecording) { _isRecording = isRecording; }

  void SetScreenSize(int width, int height) {
    _width = width;
    _height = height;
  }

  // Simulates a graphics card with these levels. The first level is selected.
  void SetDevice(std::string name, std::vector<QualityLevel> levels) {
    _deviceName = std::move(name);
    SetQualityLevels(std::move(levels), 0);
  }

  // Returns a line for each camera, pass and item since the last call, in drawing order:
  //
  //   Camera
  //    Opaque
  //     Crate Lit
  //    Canvas
  //     Canvas 6
  //
  // An item has its mesh's address and its shader; a canvas's draw call has its shader and the number of its indices.
  std::vector<std::string> TakeRecord() { return std::exchange(_record, {}); }

  int ScreenWidth() const override { return _width; }
  int ScreenHeight() const override { return _height; }
  std::string DeviceName() const override { return _deviceName; }
  void SetVerticalSync(bool) override {}
  void SetWindowMode(WindowMode) override {}
  bool Prepare(const Texture&) override { return true; }
  bool Prepare(const Mesh&) override { return true; }
  void Draw(const CameraPicture& picture) override;
  void DrawOverlay(const CanvasBatches& canvases) override;
  void Show() override {}
  void CopyRect(const RenderTexture&, const Rect&, Texture&) override {}
  std::vector<uint8_t> ReadPixels(const Texture& texture) override;
  void WarmUp(const std::vector<ShaderVariant>&) override {}

 private:
  void Record(const CanvasBatches& canvases);

  int _width = 1920;
  int _height = 1080;
  std::string _deviceName = "None";
  bool _isRecording = true;
  std::vector<std::string> _record;
};

}  // namespace engine
