/*
 * Works out a sound's position and loudness from the clock and a few stored values. A playback is
 * an anchor: at the time _since the clip is at _time, and position and end follow from that pair,
 * the speed and the clip's length. Changes of pitch or looping first move the anchor to the
 * present; a new time or clip stops the playback.
 */
#include "engine/audio/AudioSource.h"

#include <cmath>

#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

// Shared by all sources and raised before use, so the first playback is 1 and 0 stays free.
uint64_t lastPlay = 0;

double Now() {
  return FrameClock::Get().SinceStart();
}

}  // namespace

void Describe(TypeBuilder<RollOff>& t) {
  t.Value("Logarithmic", RollOff::Logarithmic).Value("Linear", RollOff::Linear).Value("Custom", RollOff::Custom);
}

void AudioSource::Describe(TypeBuilder<AudioSource>& t) {
  t.Base<Component>();
  t.Field("clip", &AudioSource::_clip);
  t.Field("volume", &AudioSource::_volume);
  t.Field("pitch", &AudioSource::_pitch);
  t.Field("loop", &AudioSource::_loop);
  t.Field("mute", &AudioSource::_mute);
  t.Field("priority", &AudioSource::_priority);
  t.Field("pan", &AudioSource::_pan);
  t.Field("spatialBlend", &AudioSource::_spatialBlend);
  t.Field("minDistance", &AudioSource::_minDistance);
  t.Field("maxDistance", &AudioSource::_maxDistance);
  t.Field("rollOff", &AudioSource::_rollOff);
  t.Field("rollOffCurve", &AudioSource::_rollOffCurve);
  t.Field("spatialBlendCurve", &AudioSource::_spatialBlendCurve);
  t.Field("reverbMixCurve", &AudioSource::_reverbMixCurve);
  t.Field("spreadCurve", &AudioSource::_spreadCurve);
  t.Field("reverbMix", &AudioSource::_reverbMix);
  t.Field("spread", &AudioSource::_spread);
  t.Field("doppler", &AudioSource::_doppler);
  t.Field("bypassEffects", &AudioSource::_bypassEffects);
  t.Field("bypassListenerEffects", &AudioSource::_bypassListenerEffects);
  t.Field("bypassReverbZones", &AudioSource::_bypassReverbZones);
  t.Field("group", &AudioSource::_group);
  t.Method("Play", &AudioSource::Play);
  t.Method("Stop", &AudioSource::Stop);
}

std::vector<AudioSource*>& AudioSource::Started() {
  static std::vector<AudioSource*> sources;
  return sources;
}

void AudioSource::PlayDelayed(float seconds) {
  // Stop clears _time only if there is a playback: a restart begins at 0, but a time set on a
  // stopped source survives.
  if (_play) Stop();
  if (!IsActiveAndEnabled() || !_clip) return;
  _play = ++lastPlay;
  _since = Now() + std::max(seconds, 0.0f);
  _heardAt = -1;
  Started().push_back(this);
}

void AudioSource::Stop() {
  if (!_play) return;
  Forget();
  std::erase(Started(), this);
}

void AudioSource::Forget() {
  _play = 0;
  _time = 0;
}

float AudioSource::Speed() const {
  // The lower limit keeps EndsAt from dividing by zero and the time from running backwards.
  return std::max(_pitch, 0.01f);
}

double AudioSource::EndsAt() const {
  // With a length of 10, _time 4 and pitch 2, the clip ends 3 seconds after _since.
  return _since + (_clip->Length() - _time) / Speed();
}

bool AudioSource::IsPlaying() const {
  return _play && (_loop || Now() < EndsAt());
}

float AudioSource::Time() const {
  if (!_play) return _time;
  const float length = _clip->Length();
  // Until a delayed start, the elapsed time counts as 0. A 4-second loop from 3 at pitch 2 is at 1
  // after one second.
  const float time = _time + static_cast<float>(std::max(Now() - _since, 0.0)) * Speed();
  if (_loop && length > 0) return std::fmod(time, length);
  return time < length ? time : 0;
}

void AudioSource::SetTime(float seconds) {
  // Must be read before Stop, which also clears _time; so the new time is stored after it.
  const bool isPlaying = IsPlaying();
  Stop();
  _time = std::max(seconds, 0.0f);
  if (isPlaying) PlayDelayed(0);
}

void AudioSource::SetClip(AssetRef<AudioClip> clip) {
  Stop();
  _clip = std::move(clip);
}

void AudioSource::KeepTime() {
  // A clip that has ended must keep its old anchor, or it would start anew; a delayed one must
  // keep its start.
  if (!IsPlaying() || Now() <= _since) return;
  _time = Time();
  _since = Now();
}

void AudioSource::SetPitch(float pitch) {
  KeepTime();
  _pitch = pitch;
}

void AudioSource::SetLooping(bool loops) {
  // Without this, a 4-second loop that ran for 9 seconds would count as ended when looping is
  // turned off; now it goes on from 1.
  KeepTime();
  _loop = loops;
}

float DistanceGain(RollOff mode, float min, float max, const Curve& curve, float distance) {
  if (distance <= min) return 1;
  // Distance 3 between 1 and 5 is halfway: 0.5 in linear mode, 1/3 in logarithmic mode.
  const float way = (distance - min) / (max > min ? max - min : 1);
  switch (mode) {
    case RollOff::Linear:
      return std::max(1 - way, 0.0f);
    case RollOff::Custom:
      return std::max(curve.Evaluate(way), 0.0f);
    case RollOff::Logarithmic:
    default:
      return min / distance;
  }
}

float AudioSource::CurveAt(SourceCurve kind, float distance, float otherwise) const {
  const Curve& curve = GetCurve(kind);
  if (curve.KeyCount() == 0) return otherwise;
  const float range = _maxDistance > _minDistance ? _maxDistance - _minDistance : 1;
  return curve.Evaluate(std::clamp((distance - _minDistance) / range, 0.0f, 1.0f));
}

float AudioSource::SpatialGain(float distance) const {
  if (distance > _maxDistance) return 0;
  return DistanceGain(_rollOff, _minDistance, _maxDistance, _rollOffCurve, distance);
}

float AudioSource::GainAt(float distance) const {
  return Mix(distance, SpatialGain(distance));
}

float AudioSource::Mix(float distance, float spatialGain) const {
  if (_mute) return 0;
  const float blend = std::clamp(CurveAt(SourceCurve::SpatialBlend, distance, _spatialBlend), 0.0f, 1.0f);
  // Volume 0.8, blend 0.25 and spatial gain 0.5 give 0.8 * (0.75 + 0.125) = 0.7.
  return _volume * (1 - blend + blend * spatialGain);
}

}  // namespace engine
