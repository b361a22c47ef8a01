#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/render/LayerMask.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/Component.h"

namespace engine {

// What a picture shows where nothing is drawn: the sky of the Environment, a colour, or what was there before.
enum class CameraClear : uint8_t { Sky, Color, Nothing };
void Describe(TypeBuilder<CameraClear>& t);

// A base camera draws the whole picture; an overlay camera draws only as part of a base camera's stack.
enum class CameraKind : uint8_t { Base, Overlay };
void Describe(TypeBuilder<CameraKind>& t);

// Shows the scene from where its object is, along its z axis. Enabled base cameras draw every frame: those with a
// target into that, the others to the screen, in the order in which they were enabled.
//
// Screen points are pixels from the bottom left; z is the distance ahead of the camera, negative behind it.
class Camera final : public Component {
 public:
  ENGINE_TYPE(Camera)

  // The first enabled one whose object has the tag "MainCamera"; null when there is none.
  static Camera* Main();

  float Near() const { return _near; }
  void SetNear(float near) { _near = near; }
  float Far() const { return _far; }
  void SetFar(float far) { _far = far; }
  // Vertical, in degrees.
  float FieldOfView() const { return _fieldOfView; }
  void SetFieldOfView(float degrees) { _fieldOfView = degrees; }

  // The layers that it shows.
  LayerMask CullingMask() const { return _cullingMask; }
  void SetCullingMask(LayerMask mask) { _cullingMask = mask; }
  // By layer, how far its objects are shown; 0: up to the far plane.
  std::array<float, 32> LayerDistances() const;
  void SetLayerDistances(const std::array<float, 32>& distances);

  CameraClear ClearMode() const { return _clear; }
  void SetClearMode(CameraClear clear) { _clear = clear; }
  const Color& ClearColor() const { return _clearColor; }
  void SetClearColor(const Color& color) { _clearColor = color; }

  // None: the screen.
  const AssetRef<RenderTexture>& Target() const { return _target; }
  void SetTarget(AssetRef<RenderTexture> target) { _target = std::move(target); }
  // Pixels drawn for each one shown, along both axes; the renderer's own scale multiplies it.
  float RenderScale() const { return _renderScale; }
  void SetRenderScale(float scale) { _renderScale = scale; }

  CameraKind Kind() const { return _kind; }
  void SetKind(CameraKind kind) { _kind = kind; }
  // Drawn over this one's picture, in that order. Only enabled overlay cameras count.
  std::vector<Ref<Camera>>& Stack() { return _stack; }

  // Of the target or the screen.
  int PixelWidth() const;
  int PixelHeight() const;
  float Aspect() const { return static_cast<float>(PixelWidth()) / static_cast<float>(PixelHeight()); }

  Vec3 WorldToScreen(Vec3 point) const;
  Vec3 ScreenToWorld(Vec3 point) const;
  // The same with fractions of the picture instead of pixels.
  Vec3 WorldToViewport(Vec3 point) const;
  Vec3 ViewportToWorld(Vec3 point) const;
  Ray ScreenPointToRay(Vec2 point) const;

  Mat4 ViewMatrix() const;        // from the world to the camera's space; its scale doesn't count
  Mat4 ProjectionMatrix() const;  // to -1 .. 1 along each axis
  static Mat4 Projection(float fieldOfView, float aspect, float near, float far);

  // Draws one picture at once, also when it is disabled.
  void Render();

  void OnEnable() override;
  void OnDisable() override;

 private:
  float _near = 0.1f;
  float _far = 1000;
  float _fieldOfView = 60;
  LayerMask _cullingMask;
  std::vector<float> _layerDistances;  // those that aren't there are 0
  CameraClear _clear = CameraClear::Sky;
  Color _clearColor = {0.19f, 0.3f, 0.47f, 1};
  AssetRef<RenderTexture> _target;
  float _renderScale = 1;
  CameraKind _kind = CameraKind::Base;
  std::vector<Ref<Camera>> _stack;
};

// Raised around the drawing of each camera, those of a stack included.
HandlerList<Camera&>& BeforeCamera();
HandlerList<Camera&>& AfterCamera();

}  // namespace engine
