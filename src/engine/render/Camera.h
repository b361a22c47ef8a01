#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/render/LayerMask.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/Component.h"

namespace engine {

// The background of a picture: the sky of the Environment, a colour, or the previous content.
enum class CameraClear : uint8_t { Sky, Color, Nothing };
void Describe(TypeBuilder<CameraClear>& t);

// A base camera draws a whole picture; an overlay camera only draws in the stack of a base camera.
enum class CameraKind : uint8_t { Base, Overlay };
void Describe(TypeBuilder<CameraKind>& t);

// Shows the scene from the position of its object, along the object's z axis. Enabled base cameras draw in every frame,
// in the order in which they were enabled: into their target, or to the screen.
//
// Screen points are in pixels from the bottom left; z is the distance in front of the camera, negative behind it.
class Camera final : public Component {
 public:
  ENGINE_TYPE(Camera)

  // The first enabled camera whose object has the tag "MainCamera"; null when there is none.
  static Camera* Main();

  float Near() const { return _near; }
  void SetNear(float near) { _near = near; }
  float Far() const { return _far; }
  void SetFar(float far) { _far = far; }
  // The vertical field of view in degrees.
  float FieldOfView() const { return _fieldOfView; }
  void SetFieldOfView(float degrees) { _fieldOfView = degrees; }

  // The layers that the camera shows.
  LayerMask CullingMask() const { return _cullingMask; }
  void SetCullingMask(LayerMask mask) { _cullingMask = mask; }
  // The maximum distance of visible objects for each layer; 0: up to the far plane.
  std::array<float, 32> LayerDistances() const;
  void SetLayerDistances(const std::array<float, 32>& distances);

  CameraClear ClearMode() const { return _clear; }
  void SetClearMode(CameraClear clear) { _clear = clear; }
  const Color& ClearColor() const { return _clearColor; }
  void SetClearColor(const Color& color) { _clearColor = color; }
  // The ambient light of pictures that don't belong to the scene around them. None: that of the Environment.
  const std::optional<Color>& Ambient() const { return _ambient; }

  // Without a target, the camera draws to the screen.
  const AssetRef<RenderTexture>& Target() const { return _target; }
  void SetTarget(AssetRef<RenderTexture> target) { _target = std::move(target); }
  // The number of drawn pixels for each visible one, along both axes. Multiplied by the renderer's scale.
  float RenderScale() const { return _renderScale; }
  void SetRenderScale(float scale) { _renderScale = scale; }

  CameraKind Kind() const { return _kind; }
  void SetKind(CameraKind kind) { _kind = kind; }
  // The cameras whose pictures are drawn over this one's, in that order. Only enabled overlay cameras are used.
  std::vector<Ref<Camera>>& Stack() { return _stack; }

  // The size of the target, or of the screen.
  int PixelWidth() const;
  int PixelHeight() const;
  float Aspect() const { return static_cast<float>(PixelWidth()) / static_cast<float>(PixelHeight()); }

  Vec3 WorldToScreen(Vec3 point) const;
  Vec3 ScreenToWorld(Vec3 point) const;
  // Viewport points are fractions of the picture instead of pixels.
  Vec3 WorldToViewport(Vec3 point) const;
  Vec3 ViewportToWorld(Vec3 point) const;
  Ray ScreenPointToRay(Vec2 point) const;

  Mat4 ViewMatrix() const;        // from world space to the camera's space; ignores the object's scale
  Mat4 ProjectionMatrix() const;  // to -1 .. 1 along each axis
  static Mat4 Projection(float fieldOfView, float aspect, float near, float far);

  // Draws one picture at once, even if the camera is disabled.
  void Render();

  void OnEnable() override;
  void OnDisable() override;

 private:
  float _near = 0.1f;
  float _far = 1000;
  float _fieldOfView = 60;
  LayerMask _cullingMask;
  std::vector<float> _layerDistances;  // missing entries are 0
  CameraClear _clear = CameraClear::Sky;
  Color _clearColor = {0.19f, 0.3f, 0.47f, 1};
  std::optional<Color> _ambient;
  AssetRef<RenderTexture> _target;
  float _renderScale = 1;
  CameraKind _kind = CameraKind::Base;
  std::vector<Ref<Camera>> _stack;
};

// Raised before and after the drawing of each camera, including those in a stack.
HandlerList<Camera&>& BeforeCamera();
HandlerList<Camera&>& AfterCamera();

}  // namespace engine
