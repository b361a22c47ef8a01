/*
 * Describes the fields of clips, puts loaded clips in order, and translates playback time into
 * clip time and events. OnFieldsSet sorts the keys and settles the length; TimeWithin and
 * ForEvents rely on that. Both take unwrapped playback seconds and apply the clip's wrap
 * themselves.
 */
#include "engine/anim/Clip.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Rotation.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

// --- Descriptions

void Describe(TypeBuilder<ClipWrap>& t) {
  t.Value("Once", ClipWrap::Once).Value("Loop", ClipWrap::Loop);
  t.Value("PingPong", ClipWrap::PingPong).Value("Hold", ClipWrap::Hold);
}
void VectorKey::Describe(TypeBuilder<VectorKey>& t) {
  t.Field("time", &VectorKey::time);
  t.Field("value", &VectorKey::value);
}
void RotationKey::Describe(TypeBuilder<RotationKey>& t) {
  t.Field("time", &RotationKey::time);
  t.Field("value", &RotationKey::value);
}
void FlagKey::Describe(TypeBuilder<FlagKey>& t) {
  t.Field("time", &FlagKey::time);
  t.Field("value", &FlagKey::value);
}
void PoseTrack::Describe(TypeBuilder<PoseTrack>& t) {
  t.Field("target", &PoseTrack::target);
  t.Field("position", &PoseTrack::position);
  t.Field("rotation", &PoseTrack::rotation);
  t.Field("scale", &PoseTrack::scale);
}
void ActiveTrack::Describe(TypeBuilder<ActiveTrack>& t) {
  t.Field("target", &ActiveTrack::target);
  t.Field("keys", &ActiveTrack::keys);
}
void FieldTrack::Describe(TypeBuilder<FieldTrack>& t) {
  t.Field("target", &FieldTrack::target);
  t.Field("component", &FieldTrack::component);
  t.Field("field", &FieldTrack::field);
  t.Field("curves", &FieldTrack::curves);
}
void ClipEvent::Describe(TypeBuilder<ClipEvent>& t) {
  t.Field("time", &ClipEvent::time);
  t.Field("function", &ClipEvent::function);
  // "int" and "float" are keywords in C++, so these members can't be named like their fields.
  t.Field("int", &ClipEvent::intValue);
  t.Field("float", &ClipEvent::floatValue);
  t.Field("text", &ClipEvent::text);
  t.Field("object", &ClipEvent::object);
}
void Clip::Describe(TypeBuilder<Clip>& t) {
  t.Base<SettingsAsset>();
  t.Field("name", &Clip::_name);
  t.Field("length", &Clip::_length);
  t.Field("wrap", &Clip::_wrap);
  t.Field("poses", &Clip::_poses);
  t.Field("flags", &Clip::_flags);
  t.Field("fields", &Clip::_fields);
  t.Field("events", &Clip::_events);
}

// --- Loading

namespace {

// In seconds. A shorter clip becomes a single pose: in a loop it would begin countless times a frame.
constexpr float kShortestClip = 0.001f;

// Sorts keys by time and returns the time of the last one.
template <class Key>
float Settle(std::vector<Key>& keys) {
  // The sort is stable, so events with equal times keep their order from the settings file.
  std::stable_sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
  return keys.empty() ? 0 : keys.back().time;
}

}  // namespace

void Clip::Read(AssetFile& file) {
  SettingsAsset::Read(file);
  SetPlainFields();
}

void Clip::OnFieldsSet() {
  // "Clips/Idle" becomes "Idle". Without a slash, rfind gives npos, and npos + 1 is 0, so the
  // whole address is the name.
  if (_name.empty()) _name = Address().substr(Address().rfind('/') + 1);
  float last = Settle(_events);
  for (PoseTrack& track : _poses) {
    last = std::max({last, Settle(track.position), Settle(track.rotation), Settle(track.scale)});
    for (RotationKey& key : track.rotation) key.value = Normalize(key.value);
  }
  for (ActiveTrack& track : _flags) last = std::max(last, Settle(track.keys));
  for (const FieldTrack& track : _fields)
    for (const Curve& curve : track.curves)
      if (curve.KeyCount()) last = std::max(last, curve.Keys().back().time);
  if (_length <= 0) _length = last;
  if (_length < kShortestClip) _length = 0;
  // Needs the final length, so it comes last. With a length of 1, an event at 1.2 moves to 1 and
  // can still fire. Clamping keeps the events sorted.
  for (ClipEvent& event : _events) event.time = std::clamp(event.time, 0.0f, _length);
}

// --- Time

float Clip::TimeWithin(double played) const {
  if (_length <= 0) return 0;
  if (_wrap == ClipWrap::Once || _wrap == ClipWrap::Hold)
    return static_cast<float>(std::clamp(played, 0.0, double{_length}));
  const double round = _wrap == ClipWrap::PingPong ? 2.0 * _length : _length;
  double time = std::fmod(played, round);
  // fmod keeps the sign of the played time: in a loop of 2 seconds, -0.5 becomes 1.5.
  if (time < 0) time += round;
  return static_cast<float>(time <= _length ? time : round - time);
}

// As `from` is excluded and `to` included, successive calls with adjoining times don't repeat an
// event. Example: in a loop of 1 second with an event at 0.5, the span from 0.8 to 2.6 covers
// rounds 0 to 2 and fires at 1.5 and 2.5.
void Clip::ForEvents(double from, double to, FunctionRef<void(const ClipEvent&)> f) const {
  if (_events.empty() || to <= from) return;
  // A clip without length doesn't repeat, which also avoids dividing by zero below.
  const bool repeats = _length > 0 && (_wrap == ClipWrap::Loop || _wrap == ClipWrap::PingPong);
  const double last = repeats ? std::floor(to / _length) : 0;
  for (double round = repeats ? std::floor(std::max(from, 0.0) / _length) : 0; round <= last; ++round) {
    const bool isBackwards = _wrap == ClipWrap::PingPong && std::fmod(round, 2) == 1;
    for (size_t i = 0; i < _events.size(); ++i) {
      // Backward rounds go through the events from the last to the first, so that the calls stay
      // in order of time.
      const ClipEvent& event = _events[isBackwards ? _events.size() - 1 - i : i];
      // An event at either end falls on the moment where two rounds meet, and would fire in both.
      if (isBackwards && (event.time <= 0 || event.time >= _length)) continue;  // events of the forward rounds
      // With a length of 1, an event at 0.25 comes at 1 + 0.75 = 1.75 in the backward round 1.
      const double time = round * _length + (isBackwards ? _length - event.time : event.time);
      if (time > from && time <= to) f(event);
    }
  }
}

}  // namespace engine
