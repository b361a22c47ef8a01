#pragma once

#include <deque>
#include <span>
#include <string>
#include <vector>

#include "engine/anim/AnimatedField.h"
#include "engine/anim/Clip.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// What clips move at and below one object, and the mix of what they want of it. For each picture: Begin, then for each
// layer Add its clips and EndLayer, then Write.
class Rig {
 public:
  // A clip, with the places of what its tracks move.
  struct BoundClip {
    struct Bone {
      const PoseTrack* track;
      uint32_t place;
    };
    struct Value {
      const ActiveTrack* flag;  // or a field
      const FieldTrack* field;
      uint32_t place;
    };

    AssetRef<Clip> clip;
    const PoseTrack* root = nullptr;
    std::vector<Bone> bones;
    std::vector<Value> values;
  };
  // What a layer may move; empty: everything.
  struct Mask {
    std::vector<uint8_t> bones, values;
  };

  // With `keepsRoot` the object itself isn't posed: BoundClip::root has its track.
  explicit Rig(SceneObject& root, bool keepsRoot) : _root(&root), _keepsRoot(keepsRoot) {}

  // Finds what these clips move. What is new to the rig has its initial value now. A clip that was bound before stays.
  void Bind(std::span<const AssetRef<Clip>> clips);
  // Null for one that wasn't bound; good as long as the rig.
  const BoundClip* Find(const Clip* clip) const;
  // The objects of these names, with all below them.
  Mask MaskOf(const std::vector<std::string>& names) const;

  // From the initial values, or from nothing: then only what a clip moves is written.
  void Begin(bool fromInitial);
  void Add(const BoundClip& clip, float time, float weight, bool isAdditive);
  void EndLayer(float weight, const Mask& mask, bool isAdditive);
  void Write();
  // Tells the components whose fields were written.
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
    uint8_t parts = 0;    // that clips move
    uint8_t written = 0;  // in this picture
    BonePose initial;
    BonePose pose;
  };
  // The weighted sums of one layer.
  struct BoneMix {
    BonePose sum{{}, {0, 0, 0, 0}, {}};
    float position = 0, rotation = 0, scale = 0;
  };
  struct Value {
    Ref<SceneObject> object;   // whether it is active
    Ref<Component> component;  // or its field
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
  std::vector<BoneMix> _mix;  // beside the bones
  std::vector<Value> _values;
};

// Where the object itself goes between two times of a clip, seen from where it was.
Pose RootMotion(const Clip& clip, const PoseTrack& root, double from, double to);

}  // namespace engine
