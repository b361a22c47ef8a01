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
  float fieldOfView = 60;  // vertical, degrees
  float far = 1000;
};

struct CameraView {
  Pose pose;
  Lens lens;
};

class VirtualCamera;

// Base class of the views among which a CameraBrain chooses.
class VirtualCameraBase : public Component {
 public:
  ENGINE_TYPE(VirtualCameraBase)

  int Priority() const { return _priority; }
  void SetPriority(int priority) { _priority = priority; }

  // Takes the position of this one; none: its own.
  Transform* Follow() const;
  void SetFollow(Ref<Transform> target) { _follow = target; }
  // Turns to this one; none: its own rotation.
  Transform* LookAt() const;
  void SetLookAt(Ref<Transform> target) { _lookAt = target; }

  // The one that is shown when this is chosen; null: none.
  virtual const VirtualCamera* Live() const = 0;
  // Whether it chooses among the virtual cameras below it, which then don't take part by themselves.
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

// A place from which the scene can be seen, and the lens for it.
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

// How one virtual camera gives way to another. The names are those of their objects; an empty one stands for any.
struct CameraBlend {
  ENGINE_RECORD(CameraBlend)
  std::string from;
  std::string to;
  float time = 1;              // seconds
  std::optional<Curve> curve;  // the part of the way by the part of the time; none: starts and ends slowly
};

// The blends of a rig: a pair that is named wholly comes before one with "any".
class CameraBlends final : public SettingsAsset {
 public:
  ENGINE_TYPE(CameraBlends)
  const CameraBlend* Find(std::string_view from, std::string_view to) const;

 private:
  std::vector<CameraBlend> _blends;
};

// Has its object's camera show the enabled virtual camera of highest priority, among equals the one enabled last. A
// change blends place and lens; while one is still under way, the next begins at the place reached.
class CameraBrain final : public Component {
 public:
  ENGINE_TYPE(CameraBrain)

  // The first enabled one; null when there is none.
  static CameraBrain* Main();

  bool IsBlending() const { return _blendLeft > 0; }
  void SetCustomBlends(AssetRef<CameraBlends> blends) { _customBlends = std::move(blends); }
  // The one that is shown or blended to.
  const VirtualCamera* Live() const { return _live.Get(); }

  // Step 9 of the frame.
  void Advance(float seconds);

  void OnEnable() override;
  void OnDisable() override;

 private:
  void ChangeTo(const VirtualCamera& camera);

  CameraBlend _defaultBlend;
  AssetRef<CameraBlends> _customBlends;
  Ref<const VirtualCamera> _live;
  Ref<const VirtualCamera> _from;  // while it is alive, and itself shown wholly when it was left
  CameraView _fromView;
  CameraView _view;
  CameraBlend _blend;
  float _blendLeft = 0;  // seconds
};

// Shakes all brains.
class ImpulseSource final : public Component {
 public:
  ENGINE_TYPE(ImpulseSource)

  // One shake, which fades out.
  void Generate();

 private:
  float _force = 0.15f;    // metres at its start
  float _duration = 0.4f;  // seconds
  float _frequency = 12;   // times a second
};

// Points that dolly carts travel along on a smooth line, in the space of the object.
class DollyPath final : public Component {
 public:
  ENGINE_TYPE(DollyPath)

  bool IsLoop() const { return _isLoop; }
  float Length() const;  // metres
  // Where one is so many metres from the start, in the world; z leads along the path.
  Pose At(float distance) const;

 private:
  Vec3 Point(float place) const;  // 0 is the first one, 1 the second ...

  std::vector<Vec3> _points;
  bool _isLoop = false;
};

// Moves its object along a path. Virtual cameras follow it.
class DollyCart final : public Component {
 public:
  ENGINE_TYPE(DollyCart)

  float Position() const { return _position; }
  void SetPosition(float metres);
  void SetSpeed(float metresPerSecond) { _speed = metresPerSecond; }

  void OnUpdate() override;

 private:
  Ref<DollyPath> _path;
  float _position = 0;
  float _speed = 0;
};

}  // namespace engine
