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
  Once,      // ends in its last pose, and no longer plays
  Loop,      // starts again
  PingPong,  // goes back and forth
  Hold       // stays in its last pose, and still plays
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

// The targets of all tracks are found by name, depth first, at or below the object that plays the clip; an empty name
// means that object itself.

// The local place of an object, with straight ways between keys. What has no keys is left alone.
struct PoseTrack {
  ENGINE_RECORD(PoseTrack)
  std::string target;
  std::vector<VectorKey> position;
  std::vector<RotationKey> rotation;
  std::vector<VectorKey> scale;
};
// Whether an object is active.
struct ActiveTrack {
  ENGINE_RECORD(ActiveTrack)
  std::string target;
  std::vector<FlagKey> keys;
};
// A described field of a component: a number, a flag (on from 0.5), a vector or a colour, one curve for each part.
// "_settings.FogColor" reaches into records.
struct FieldTrack {
  ENGINE_RECORD(FieldTrack)
  std::string target;
  std::string component;  // its class
  std::string field;
  std::vector<Curve> curves;
};

// Calls a described method of the components of the object that plays the clip, with the argument that it takes.
struct ClipEvent {
  ENGINE_RECORD(ClipEvent)
  float time = 0;
  std::string function;
  int32_t intValue = 0;
  float floatValue = 0;
  std::string text;
  AssetRef<SettingsAsset> object;
};

// A piece of animation: what moves how, and what happens meanwhile. A ClipPlayer plays it, or an Animator mixes it with
// others. A settings file:
//
//   { "format": 1, "type": "Clip", "wrap": "Loop", "length": 1,
//     "poses": [ {"target": "Hips", "position": [[0, [0, 0.9, 0]], [0.5, [0, 1, 0]], [1, [0, 0.9, 0]]]},
//                {"target": "Arm_L", "rotation": [[0, [30, 0, 0]], [1, [-30, 0, 0]]]} ],
//     "events": [ {"time": 0.5, "function": "OnStep", "int": 1} ] }
class Clip final : public SettingsAsset {
 public:
  ENGINE_TYPE(Clip)

  const std::string& Name() const { return _name; }  // by default the last part of its address
  float Length() const { return _length; }           // seconds; by default until the last key or event
  ClipWrap Wrap() const { return _wrap; }
  const std::vector<PoseTrack>& Poses() const { return _poses; }
  const std::vector<ActiveTrack>& Flags() const { return _flags; }
  const std::vector<FieldTrack>& Fields() const { return _fields; }
  const std::vector<ClipEvent>& Events() const { return _events; }  // by time

  // Where in the clip, 0 to its length, a playback is that began so many seconds ago.
  float TimeWithin(double played) const;
  // Calls f for each event that a playback passes on its way, `from` excluded, `to` included, in that order. A loop
  // passes them once a round. Start below 0 to include events at the very start.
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
