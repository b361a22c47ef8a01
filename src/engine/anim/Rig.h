#pragma once

#include <deque>
#include <span>
#include <string>
#include <vector>

#include "engine/anim/AnimatedField.h"
#include "engine/anim/Clip.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// Everything that clips move at and below one object. Mixes several clips in each frame: call Begin, then for each
// layer Add for its clips and EndLayer, then Write.
class Rig {
 public:
  // A clip whose tracks are connected to the rig.
  struct BoundClip {
    struct Bone {
      const PoseTrack* track;
      uint32_t place;
    };
    struct Value {
      const ActiveTrack* flag;  // null for a field
      const FieldTrack* field;
      uint32_t place;
    };

    AssetRef<Clip> clip;
    const PoseTrack* root = nullptr;
    std::vector<Bone> bones;
    std::vector<Value> values;
  };
  // The objects that a layer may move; empty: all.
  struct Mask {
    std::vector<uint8_t> bones, values;
  };

  // With `keepsRoot`, the object itself isn't posed: its track is in BoundClip::root.
  explicit Rig(SceneObject& root, bool keepsRoot) : _root(&root), _keepsRoot(keepsRoot) {}

  // Connects clips to the rig. New objects get their current pose as the initial one. Bound clips stay bound.
  void Bind(std::span<const AssetRef<Clip>> clips);
  // Null for a clip that isn't bound. The pointer stays valid as long as the rig.
  const BoundClip* Find(const Clip* clip) const;
  // The mask for the objects with these names, and all objects below them.
  Mask MaskOf(const std::vector<std::string>& names) const;

  // Starts with the initial values, or without values: then only objects that a clip moves are written.
  void Begin(bool fromInitial);
  void Add(const BoundClip& clip, float time, float weight, bool isAdditive);
  void EndLayer(float weight, const Mask& mask, bool isAdditive);
  void Write();
  // Calls OnAnimated on the components whose fields were written.
  void TellAnimated();

 private:
  enum Part : uint8_t { kPosition = 1, kRotation = 2, kScale = 4 };
  struct BonePose {
    Vec3 position;
    Quat rotation;
    Vec3 scale;
  };
  struct Bone {
    Ref<Transform> transform;
    uint8_t parts = 0;    // the parts that clips move
    uint8_t written = 0;  // the parts written in this frame
    BonePose initial;
    BonePose pose;
  };
  // The weighted sums of one layer.
  struct BoneMix {
    BonePose sum{{}, {0, 0, 0, 0}, {}};
    float position = 0, rotation = 0, scale = 0;
  };
  struct Value {
    Ref<SceneObject> object;   // for the object's active state
    Ref<Component> component;  // for a field
    AnimatedField field;
    bool isWritten = false;
    FieldParts initial{};
    FieldParts parts{};
    FieldParts sum{};
    float weight = 0;
  };
  class Finder;

  uint32_t PlaceOf(Transform& transform, uint8_t parts);
  uint32_t PlaceOf(SceneObject& object);
  uint32_t PlaceOf(Component& component, const AnimatedField& field);
  void AddValues(const BoundClip& clip, float time, float weight, bool isAdditive);
  void MixBones(float weight, const Mask& mask, bool isAdditive);
  void MixValues(float weight, const Mask& mask, bool isAdditive);

  Ref<SceneObject> _root;
  bool _keepsRoot;
  std::deque<BoundClip> _clips;
  std::vector<Bone> _bones;
  std::vector<BoneMix> _mix;  // parallel to _bones
  std::vector<Value> _values;
};

// The movement of the clip's own object between two times of the clip, relative to its pose at `from`.
Pose RootMotion(const Clip& clip, const PoseTrack& root, double from, double to);

}  // namespace engine
