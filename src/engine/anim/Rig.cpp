/*
 * Connects clip tracks to objects, mixes them in layers and writes the result to the scene. Bind
 * gives each moved transform, active state and component field an index into _bones or _values,
 * which the bound clips share. In a frame, Begin resets the poses, Add gathers weighted sums,
 * EndLayer blends these sums into the poses and clears them, and Write hands the result to the
 * objects. RootMotion stands apart: it computes how a clip moves its own object, without touching
 * a rig.
 */
#include "engine/anim/Rig.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scene/ComponentLife.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Animation");

Quat Scaled(const Quat& q, float f) {
  return {q.x * f, q.y * f, q.z * f, q.w * f};
}
// Adds a weighted rotation to a sum, negated if need be: q and -q are the same rotation and must not cancel out.
void AddTo(Quat& sum, const Quat& q, float weight) {
  const float f = Dot(sum, q) < 0 ? -weight : weight;
  sum = {sum.x + q.x * f, sum.y + q.y * f, sum.z + q.z * f, sum.w + q.w * f};
}

Vec3 Between(Vec3 from, Vec3 to, float factor) {
  return Lerp(from, to, factor);
}
// Returns a rotation that isn't of unit length: callers normalize it.
Quat Between(const Quat& from, const Quat& to, float factor) {
  Quat sum = Scaled(from, 1 - factor);
  AddTo(sum, to, factor);
  return sum;
}

template <class Key>
auto Sample(const std::vector<Key>& keys, float time) {
  // Finds the first key later than the time, so the two neighbours have different times and the
  // division below can't be by zero. The keys must be in the order of time and not empty; callers
  // check for empty tracks.
  const auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& k) { return t < k.time; });
  if (next == keys.begin()) return keys.front().value;
  if (next == keys.end()) return keys.back().value;
  const Key& from = next[-1];
  return Between(from.value, next->value, (time - from.time) / (next->time - from.time));
}

FieldParts Sample(const FieldTrack& track, float time) {
  FieldParts parts{};
  for (size_t i = 0; i < std::min(track.curves.size(), parts.size()); ++i) parts[i] = track.curves[i].Evaluate(time);
  return parts;
}
FieldParts Sample(const ActiveTrack& track, float time) {
  const auto next = std::upper_bound(track.keys.begin(), track.keys.end(), time,
                                     [](float t, const FlagKey& key) { return t < key.time; });
  // A flag isn't interpolated: it holds the value of the last key at or before the time, or of the
  // first key if the time is earlier than that.
  return {next == track.keys.begin() ? track.keys.front().value : next[-1].value ? 1.0f : 0.0f};
}

}  // namespace

// --- Binding

// Finds objects by name: the first of each name, depth first.
class Rig::Finder {
 public:
  // emplace ignores a name that is already there, so the first object keeps it. The keys are views
  // that don't own their text: names must not change while a Finder lives, which is for one Bind.
  explicit Finder(SceneObject& root) : _root(root) {
    root.Visit([&](SceneObject& object) {
      _byName.emplace(object.Name(), &object);
      return true;
    });
  }
  SceneObject* Find(const std::string& name) const {
    if (name.empty()) return &_root;
    const auto found = _byName.find(name);
    return found == _byName.end() ? nullptr : found->second;
  }

 private:
  SceneObject& _root;
  std::unordered_map<std::string_view, SceneObject*> _byName;
};

void Rig::Bind(std::span<const AssetRef<Clip>> clips) {
  SceneObject* root = _root.Get();
  if (!root) return;
  const Finder finder(*root);
  for (const AssetRef<Clip>& clip : clips) {
    // A clip given twice in one call is bound once, since the first pass has already put it into
    // _clips.
    if (!clip || Find(clip.Get())) continue;
    BoundClip& bound = _clips.emplace_back();
    bound.clip = clip;
    for (const PoseTrack& track : clip->Poses()) {
      // A missing object is no fault: figures share clips without having all of their objects.
      SceneObject* object = finder.Find(track.target);
      if (object == root && _keepsRoot) {
        bound.root = &track;
      } else if (object) {
        const int parts = (track.position.empty() ? 0 : kPosition) | (track.rotation.empty() ? 0 : kRotation) |
                          (track.scale.empty() ? 0 : kScale);
        bound.bones.push_back({&track, PlaceOf(object->GetTransform(), static_cast<uint8_t>(parts))});
      }
    }
    for (const ActiveTrack& track : clip->Flags())
      if (SceneObject* object = finder.Find(track.target); object && !track.keys.empty())
        bound.values.push_back({&track, nullptr, PlaceOf(*object)});
    for (const FieldTrack& track : clip->Fields()) {
      const SceneObject* object = finder.Find(track.target);
      if (!object) continue;
      const auto component = std::ranges::find_if(
          object->Components(), [&](const auto& each) { return each->GetType().Name() == track.component; });
      const auto field = component == object->Components().end()
                             ? std::nullopt
                             : AnimatedField::Find((*component)->GetType(), track.field);
      if (field) {
        bound.values.push_back({nullptr, &track, PlaceOf(**component, *field)});
      } else {
        kLog.Error("Clip {Clip} can't move {Class}.{Field} of {Object}", clip->Name(), track.component, track.field,
                   object->Path());
      }
    }
  }
  _mix.resize(_bones.size());
}

uint32_t Rig::PlaceOf(Transform& transform, uint8_t parts) {
  const Ref<Transform> wanted(&transform);
  auto bone = std::ranges::find(_bones, wanted, &Bone::transform);
  if (bone == _bones.end()) {
    const BonePose pose{transform.LocalPosition(), transform.LocalRotation(), transform.LocalScale()};
    // A bone may join between Begin and Add, as when a player binds a clip on first use. It starts
    // as Begin(false) would leave it: nothing written, and the pose equal to the initial one.
    _bones.push_back({wanted, 0, 0, pose, pose});
    bone = _bones.end() - 1;
  }
  bone->parts |= parts;
  return static_cast<uint32_t>(bone - _bones.begin());
}

uint32_t Rig::PlaceOf(SceneObject& object) {
  const Ref<SceneObject> wanted(&object);
  auto value = std::ranges::find(_values, wanted, &Value::object);
  if (value == _values.end()) {
    // The active state is stored as 1 or 0 in the first part, so that it can be mixed like a
    // number.
    _values.push_back({.object = wanted, .initial = {object.IsActiveSelf() ? 1.0f : 0.0f}});
    value = _values.end() - 1;
  }
  return static_cast<uint32_t>(value - _values.begin());
}

uint32_t Rig::PlaceOf(Component& component, const AnimatedField& field) {
  const Ref<Component> wanted(&component);
  auto value =
      std::ranges::find_if(_values, [&](const Value& each) { return each.component == wanted && each.field == field; });
  if (value == _values.end()) {
    _values.push_back({.component = wanted, .field = field, .initial = field.Read(component)});
    value = _values.end() - 1;
  }
  return static_cast<uint32_t>(value - _values.begin());
}

const Rig::BoundClip* Rig::Find(const Clip* clip) const {
  const auto found = std::ranges::find(_clips, clip, [](const BoundClip& each) { return each.clip.Get(); });
  return found == _clips.end() ? nullptr : &*found;
}

// Without names the mask is empty and holds nothing back, while names that match no object give
// zeros, which block the bones and values. Entries match _bones and _values by index, so a mask
// has to be made again after a Bind that adds places.
Rig::Mask Rig::MaskOf(const std::vector<std::string>& names) const {
  if (names.empty()) return {};
  const SceneObject* root = _root.Get();
  const auto isIn = [&](const SceneObject* object) {
    for (; object; object = object == root ? nullptr : object->Parent())
      if (std::ranges::find(names, object->Name()) != names.end()) return true;
    return false;
  };
  Mask mask;
  for (const Bone& bone : _bones) {
    const Transform* transform = bone.transform.Get();
    mask.bones.push_back(transform && isIn(&transform->Object()));
  }
  for (const Value& value : _values) {
    const Component* component = value.component.Get();
    mask.values.push_back(isIn(component ? &component->Object() : value.object.Get()));
  }
  return mask;
}

// --- Mixing

void Rig::Begin(bool fromInitial) {
  for (Bone& bone : _bones) {
    // With fromInitial, the parts that bound clips move are written even if no clip adds to them
    // in this frame, so they return to their initial values. Otherwise the initial pose is just
    // the base that layers of less than full weight mix with.
    bone.written = fromInitial ? bone.parts : 0;
    bone.pose = bone.initial;
  }
  for (Value& value : _values) {
    value.isWritten = fromInitial;
    value.parts = value.initial;
  }
}

void Rig::Add(const BoundClip& clip, float time, float weight, bool isAdditive) {
  if (weight <= 0) return;
  for (const auto& [track, place] : clip.bones) {
    BoneMix& mix = _mix[place];
    if (!track->position.empty()) {
      Vec3 position = Sample(track->position, time);
      // An additive clip counts as the difference from its own first key: a track that starts at 5
      // and is at 7 now adds 2.
      if (isAdditive) position -= track->position.front().value;
      mix.sum.position += position * weight;
      mix.position += weight;
    }
    if (!track->rotation.empty()) {
      Quat rotation = Sample(track->rotation, time);
      // This is the turn since the first key, in that key's own frame. MixBones therefore
      // multiplies it on the right of the pose.
      if (isAdditive) rotation = Inverse(track->rotation.front().value) * rotation;
      AddTo(mix.sum.rotation, rotation, weight);
      mix.rotation += weight;
    }
    if (!track->scale.empty()) {
      Vec3 scale = Sample(track->scale, time);
      if (isAdditive) scale -= track->scale.front().value;
      mix.sum.scale += scale * weight;
      mix.scale += weight;
    }
  }
  if (!clip.values.empty()) AddValues(clip, time, weight, isAdditive);
}

void Rig::AddValues(const BoundClip& clip, float time, float weight, bool isAdditive) {
  for (const auto& [flag, field, place] : clip.values) {
    Value& value = _values[place];
    const FieldParts parts = flag ? Sample(*flag, time) : Sample(*field, time);
    // Additive fields and flags are measured from their value at time 0, not from the first key as
    // bones are.
    const FieldParts start = !isAdditive ? FieldParts{} : flag ? Sample(*flag, 0) : Sample(*field, 0);
    for (size_t i = 0; i < parts.size(); ++i) value.sum[i] += (parts[i] - start[i]) * weight;
    value.weight += weight;
  }
}

void Rig::EndLayer(float weight, const Mask& mask, bool isAdditive) {
  MixBones(weight, mask, isAdditive);
  if (!_values.empty()) MixValues(weight, mask, isAdditive);
}

// Mixes the layer's sums into the pose. Where a sum weighs less than 1, the rest comes from the layers before.
void Rig::MixBones(float weight, const Mask& mask, bool isAdditive) {
  for (size_t i = 0; i < _bones.size(); ++i) {
    BoneMix& mix = _mix[i];
    if (mix.position + mix.rotation + mix.scale == 0) continue;
    if (mask.bones.empty() || mask.bones[i]) {
      Bone& bone = _bones[i];
      if (mix.position > 0) {
        // With clips at 0 and 4, weighted 0.25 and 0.75, the sum is 3 and its weight 1. A layer
        // weight of 0.5 over a pose at 10 then gives 10 * 0.5 + 3 * 0.5 = 6.5. An additive layer
        // keeps the whole pose and adds to it.
        const float rest = isAdditive ? 1 : 1 - mix.position * weight;
        bone.pose.position = bone.pose.position * rest + mix.sum.position * weight;
        bone.written |= kPosition;
      }
      if (mix.rotation > 0) {
        const float part = mix.rotation * weight;
        // The missing weight is filled with the pose so far or, in an additive layer, with no turn
        // at all: a part of 0.25 mixes 0.75 of the identity with the turn. Normalize then restores
        // the unit length.
        Quat sum = Scaled(isAdditive ? Quat() : bone.pose.rotation, std::max(1 - part, 0.0f));
        AddTo(sum, mix.sum.rotation, weight);
        bone.pose.rotation = isAdditive ? bone.pose.rotation * Normalize(sum) : Normalize(sum);
        bone.written |= kRotation;
      }
      if (mix.scale > 0) {
        const float rest = isAdditive ? 1 : 1 - mix.scale * weight;
        bone.pose.scale = bone.pose.scale * rest + mix.sum.scale * weight;
        bone.written |= kScale;
      }
    }
    // Masked bones are cleared too; otherwise their sums would leak into the next layer.
    mix = {};
  }
}

void Rig::MixValues(float weight, const Mask& mask, bool isAdditive) {
  for (size_t i = 0; i < _values.size(); ++i) {
    Value& value = _values[i];
    if (value.weight == 0) continue;
    if (mask.values.empty() || mask.values[i]) {
      const float rest = isAdditive ? 1 : 1 - value.weight * weight;
      for (size_t k = 0; k < value.parts.size(); ++k) value.parts[k] = value.parts[k] * rest + value.sum[k] * weight;
      value.isWritten = true;
    }
    value.sum = {};
    value.weight = 0;
  }
}

// --- Writing

void Rig::Write() {
  for (const Bone& bone : _bones) {
    Transform* transform = bone.written ? bone.transform.Get() : nullptr;
    if (!transform) continue;
    if ((bone.written & (kPosition | kRotation)) == (kPosition | kRotation)) {
      transform->SetLocalPose(bone.pose.position, bone.pose.rotation);
    } else if (bone.written & kPosition) {
      transform->SetLocalPosition(bone.pose.position);
    } else if (bone.written & kRotation) {
      transform->SetLocalRotation(bone.pose.rotation);
    }
    if (bone.written & kScale) transform->SetLocalScale(bone.pose.scale);
  }
  for (size_t i = 0; i < _values.size(); ++i) {  // by index: callbacks of activated objects may add values
    const Value& value = _values[i];
    if (!value.isWritten) continue;
    if (Component* component = value.component.Get()) {
      value.field.Write(*component, value.parts);
    } else if (SceneObject* object = value.object.Get()) {
      // Mixed flags are decided by weight: on with 0.6 and off with 0.4 gives 0.6, so the object
      // becomes active. Exactly 0.5 counts as active.
      object->SetActive(value.parts[0] >= 0.5f);
    }
  }
}

// Uses the isWritten marks, which stay until the next Begin. It belongs after Write, so that a
// component hears of the change when its fields have been set.
void Rig::TellAnimated() {
  for (size_t i = 0; i < _values.size(); ++i) {
    const Ref<Component> told = _values[i].component;
    Component* component = _values[i].isWritten ? told.Get() : nullptr;
    if (!component) continue;
    // Tells each component once, however many of its fields are animated.
    const auto before = _values.begin() + static_cast<ptrdiff_t>(i);
    if (std::any_of(_values.begin(), before, [&](const Value& v) { return v.isWritten && v.component == told; }))
      continue;
    ComponentLife::Call(*component, "OnAnimated", [&] { component->OnAnimated(); });
  }
}

// --- Root motion

Pose RootMotion(const Clip& clip, const PoseTrack& root, double from, double to) {
  // Backward motion is the inverse of the forward motion over the same times, so going there and
  // back ends at the same pose.
  if (to < from) {
    const Pose back = RootMotion(clip, root, to, from);
    return {InverseTransformPoint(back, Vec3()), Inverse(back.rotation)};
  }
  const auto at = [&](float time) {
    return Pose{root.position.empty() ? Vec3() : Sample(root.position, time),
                root.rotation.empty() ? Quat() : Normalize(Sample(root.rotation, time))};
  };
  const auto way = [&](float start, float end) {
    const Pose before = at(start), after = at(end);
    // Gives the end pose as seen from the start pose, so that steps can be chained by
    // multiplication, each in the frame that the step before left.
    return Pose{InverseTransformPoint(before, after.position), Inverse(before.rotation) * after.rotation};
  };
  const double length = clip.Length();
  Pose moved;
  // A length of 0 would keep end from growing, and the loop would never finish. With length 2,
  // from 1.5 to 4.5, the first end is (0 + 1) * 2 = 2: the loop covers 1.5 to 2 and 2 to 4, and
  // the last line covers 4 to 4.5.
  if (clip.Wrap() == ClipWrap::Loop && length > 0) {
    // Each round of a loop begins where the round before ended.
    for (double end = (std::floor(from / length) + 1) * length; end <= to; end += length) {
      moved = moved * way(clip.TimeWithin(from), clip.Length());
      from = end;
    }
  }
  return moved * way(clip.TimeWithin(from), clip.TimeWithin(to));
}

}  // namespace engine
