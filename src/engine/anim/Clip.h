#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/anim/Curve.h"
#include "engine/base/FunctionRef.h"
#include "engine/math/Types.h"
#include "engine/scene/TemplateReader.h"

namespace engine {

enum class ClipWrap : uint8_t {
  Once,      // stops in its last pose
  Loop,      // restarts
  PingPong,  // plays forwards and backwards
  Hold       // stays in its last pose, and still counts as playing
};
void Describe(TypeBuilder<ClipWrap>& t);

struct VectorKey {
  ENGINE_RECORD(VectorKey)
  float time = 0;
  Vec3 value;
};
struct RotationKey {
  ENGINE_RECORD(RotationKey)
  float time = 0;
  Quat value;
};
struct FlagKey {
  ENGINE_RECORD(FlagKey)
  float time = 0;
  bool value = false;
};

// Tracks name their target: the first object with that name, depth first, among the object that plays the clip and the
// objects below it. An empty name means the object that plays the clip.

// The local pose of an object, interpolated linearly between keys. Parts without keys don't change.
struct PoseTrack {
  ENGINE_RECORD(PoseTrack)
  std::string target;
  std::vector<VectorKey> position;
  std::vector<RotationKey> rotation;
  std::vector<VectorKey> scale;
};
// Activates and deactivates an object.
struct ActiveTrack {
  ENGINE_RECORD(ActiveTrack)
  std::string target;
  std::vector<FlagKey> keys;
};
// A described field of a component: a number, a flag (true from 0.5), a vector or a colour, with a curve for each part.
// "_settings.FogColor" means a field in a record.
struct FieldTrack {
  ENGINE_RECORD(FieldTrack)
  std::string target;
  std::string component;  // the component's class
  std::string field;
  std::vector<Curve> curves;
};

// Calls a described method on the components of the object that plays the clip, with the fitting argument.
struct ClipEvent {
  ENGINE_RECORD(ClipEvent)
  float time = 0;
  std::string function;
  int32_t intValue = 0;
  float floatValue = 0;
  std::string text;
  AssetRef<SettingsAsset> object;
};

// An animation: tracks that move objects, and events. A ClipPlayer plays it alone, an Animator blends it with other
// clips. A settings file:
//
//   { "format": 1, "type": "Clip", "wrap": "Loop", "length": 1,
//     "poses": [ {"target": "Hips", "position": [[0, [0, 0.9, 0]], [0.5, [0, 1, 0]], [1, [0, 0.9, 0]]]},
//                {"target": "Arm_L", "rotation": [[0, [30, 0, 0]], [1, [-30, 0, 0]]]} ],
//     "events": [ {"time": 0.5, "function": "OnStep", "int": 1} ] }
class Clip final : public SettingsAsset {
 public:
  ENGINE_TYPE(Clip)

  const std::string& Name() const { return _name; }  // by default the last part of the clip's address
  float Length() const { return _length; }           // in seconds; by default the time of the last key or event
  ClipWrap Wrap() const { return _wrap; }
  const std::vector<PoseTrack>& Poses() const { return _poses; }
  const std::vector<ActiveTrack>& Flags() const { return _flags; }
  const std::vector<FieldTrack>& Fields() const { return _fields; }
  const std::vector<ClipEvent>& Events() const { return _events; }  // sorted by time

  // The time within the clip, from 0 to its length, after playing for `played` seconds.
  float TimeWithin(double played) const;
  // Calls f for each event between the times `from` (exclusive) and `to` (inclusive) of a playback, in order. In a
  // loop, once per round. A negative `from` includes events at the very start.
  void ForEvents(double from, double to, FunctionRef<void(const ClipEvent&)> f) const;

 protected:
  void Read(AssetFile& file) override;
  void OnFieldsSet() override;

 private:
  std::string _name;
  float _length = 0;
  ClipWrap _wrap = ClipWrap::Once;
  std::vector<PoseTrack> _poses;
  std::vector<ActiveTrack> _flags;
  std::vector<FieldTrack> _fields;
  std::vector<ClipEvent> _events;
};

}  // namespace engine
