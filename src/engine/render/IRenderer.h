#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Newest.h"
#include "engine/math/Types.h"

namespace engine {

class Mesh;
class RenderTexture;
class Texture;
struct CameraPicture;
struct CanvasBatches;
struct ShaderVariant;

enum class WindowMode : uint8_t { ExclusiveFullScreen, FullScreenWindow, MaximizedWindow, Windowed };

// The settings that decide how expensive a picture is. The player's settings change the current level.
struct QualityLevel {
  std::string name;
  bool hasShadows = true;
  int shadowResolution = 2048;
  float shadowDistance = 50;  // in metres
  bool hasSmoothEdges = true;
  float renderScale = 1;  // the number of drawn pixels for each visible one, along both axes
  float detailBias = 1;   // above 1, objects keep their finer details longer
};

// Draws the objects that the scene layer has collected. There is always one renderer: without a graphics card it is the
// null renderer, which draws nothing. Main thread only.
class IRenderer {
 public:
  // The newest renderer.
  static IRenderer& Current();

  IRenderer(const IRenderer&) = delete;
  IRenderer& operator=(const IRenderer&) = delete;
  virtual ~IRenderer();

  // False for a renderer that never draws: then nothing is collected, and only the headers of meshes and textures are
  // loaded. IsAnyDrawing may be called on any thread.
  bool IsDrawing() const { return _isDrawing; }
  static bool IsAnyDrawing();

  virtual int ScreenWidth() const = 0;  // pixels
  virtual int ScreenHeight() const = 0;
  virtual std::string DeviceName() const = 0;

  const std::vector<QualityLevel>& QualityLevels() const { return _levels; }
  size_t CurrentLevel() const { return _level; }
  void SetLevel(size_t level) { _level = level < _levels.size() ? level : _level; }
  QualityLevel& Quality() { return _levels[_level]; }

  // Whether showing a frame waits for the display.
  virtual void SetVerticalSync(bool on) = 0;
  virtual void SetWindowMode(WindowMode mode) = 0;

  // Copies loaded data to the graphics card before the first use. False when it has to wait for another frame: each
  // frame has 2 ms for copies, or a single copy.
  virtual bool Prepare(const Texture& texture) = 0;
  virtual bool Prepare(const Mesh& mesh) = 0;

  virtual void Draw(const CameraPicture& picture) = 0;
  // Draws canvases over everything on the screen.
  virtual void DrawOverlay(const CanvasBatches& canvases) = 0;
  // Shows the drawn frame on the screen.
  virtual void Show() = 0;

  // See RenderTexture.h.
  virtual void CopyRect(const RenderTexture& from, const Rect& rect, Texture& to) = 0;
  virtual std::vector<uint8_t> ReadPixels(const Texture& texture) = 0;
  // See VariantSet.h.
  virtual void WarmUp(const std::vector<ShaderVariant>& variants) = 0;

 protected:
  explicit IRenderer(bool isDrawing);
  void SetQualityLevels(std::vector<QualityLevel> levels, size_t current);

 private:
  bool _isDrawing;
  std::vector<QualityLevel> _levels;
  size_t _level = 0;
  Newest<IRenderer> _newest{this};
};

}  // namespace engine
