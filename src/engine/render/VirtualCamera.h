#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/anim/Curve.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/TemplateReader.h"

namespace engine {

class DollyPath;

struct Lens {
  ENGINE_RECORD(Lens)
  float fieldOfView = 60;  // vertical, in degrees
  float far = 1000;
};

struct CameraView {
  Pose pose;
  Lens lens;
};

class VirtualCamera;

// Base class of the virtual cameras, among which a CameraBrain chooses.
class VirtualCameraBase : public Component {
 public:
  ENGINE_TYPE(VirtualCameraBase)

  int Priority() const { return _priority; }
  void SetPriority(int priority) { _priority = priority; }

  // The object whose position the camera has; null: its own.
  Transform* Follow() const;
  void SetFollow(Ref<Transform> target) { _follow = target; }
  // The object at which the camera looks; null: its own rotation.
  Transform* LookAt() const;
  void SetLookAt(Ref<Transform> target) { _lookAt = target; }

  // The virtual camera that is shown when this one is chosen; null: none.
  virtual const VirtualCamera* Live() const = 0;
  // Whether it chooses among the virtual cameras below it. A CameraBrain then ignores those.
  virtual bool HasChildren() const { return false; }

  void OnEnable() override;
  void OnDisable() override;

 protected:
  Pose OwnPose() const;

 private:
  int _priority = 10;
  Ref<Transform> _follow;
  Ref<Transform> _lookAt;
};

// A position in the scene for the camera, with the settings of its lens.
class VirtualCamera final : public VirtualCameraBase {
 public:
  ENGINE_TYPE(VirtualCamera)

  const Lens& GetLens() const { return _lens; }
  void SetLens(const Lens& lens) { _lens = lens; }
  void SetFieldOfView(float degrees) { _lens.fieldOfView = degrees; }
  void SetFar(float far) { _lens.far = far; }

  CameraView View() const { return {OwnPose(), _lens}; }
  const VirtualCamera* Live() const override { return this; }

 private:
  Lens _lens;
};

// The transition from one virtual camera to another. The names are those of the cameras' objects; empty: any camera.
struct CameraBlend {
  ENGINE_RECORD(CameraBlend)
  std::string from;
  std::string to;
  float time = 1;              // in seconds
  std::optional<Curve> curve;  // the progress over time, both from 0 to 1; none: a smooth start and end
};

// A list of blends. One with both names has priority over one for any camera.
class CameraBlends final : public SettingsAsset {
 public:
  ENGINE_TYPE(CameraBlends)
  const CameraBlend* Find(std::string_view from, std::string_view to) const;

 private:
  std::vector<CameraBlend> _blends;
};

// Makes its object's camera show the enabled virtual camera with the highest priority; for equal priorities, the last
// enabled one. Changes blend position and lens. A change during a blend starts at the current state.
class CameraBrain final : public Component {
 public:
  ENGINE_TYPE(CameraBrain)

  // The first enabled brain; null when there is none.
  static CameraBrain* Main();

  bool IsBlending() const { return _blendLeft > 0; }
  void SetCustomBlends(AssetRef<CameraBlends> blends) { _customBlends = std::move(blends); }
  // The current virtual camera, or the target of the running blend.
  const VirtualCamera* Live() const { return _live.Get(); }

  // Called in step 9 of the frame.
  void Advance(float seconds);

  void OnEnable() override;
  void OnDisable() override;

 private:
  void ChangeTo(const VirtualCamera& camera);

  CameraBlend _defaultBlend;
  AssetRef<CameraBlends> _customBlends;
  Ref<const VirtualCamera> _live;
  Ref<const VirtualCamera> _from;  // only set while the blend starts at a whole virtual camera that still exists
  CameraView _fromView;
  CameraView _view;
  CameraBlend _blend;
  float _blendLeft = 0;  // in seconds
};

// Shakes the cameras of all brains, near ones more. Of several shakes, a camera feels only the strongest: the clients
// of one process show the same explosion once each.
class ImpulseSource final : public Component {
 public:
  ENGINE_TYPE(ImpulseSource)

  // Starts a shake, which fades out.
  void Generate();

 private:
  float _force = 0.15f;    // in metres at the start
  float _duration = 0.4f;  // in seconds
  float _frequency = 12;   // per second
  float _range = 0;        // in metres, from where on nothing is felt; 0: everywhere the same
};

// A smooth line through points in the object's space, along which dolly carts travel.
class DollyPath final : public Component {
 public:
  ENGINE_TYPE(DollyPath)

  bool IsLoop() const { return _isLoop; }
  float Length() const;  // in metres
  // The pose in world space at that distance from the start, in metres. The z axis points along the path.
  Pose At(float distance) const;

 private:
  Vec3 Point(float place) const;  // The position at a point's index: 0 is the first, 1 the second, with fractions.

  std::vector<Vec3> _points;
  bool _isLoop = false;
};

// Moves its object along a path. Virtual cameras can follow that object.
class DollyCart final : public Component {
 public:
  ENGINE_TYPE(DollyCart)

  float Position() const { return _position; }
  void SetPosition(float metres);

  void OnUpdate() override;

 private:
  Ref<DollyPath> _path;
  float _position = 0;
  float _speed = 0;
};

}  // namespace engine
