#include "engine/audio/AudioHost.h"

#include <cmath>

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameHost.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {

namespace {

constexpr float kSpeedOfSound = 343;  // metres a second
constexpr float kFastest = 100;       // metres a second: a faster source was moved at once, and gets no Doppler shift
// Seconds that a sound may go on on the device after it has ended by our clock.
constexpr double kEnding = 0.5;

// Returns the gain that fades a source out over the last tenth of its range. Only logarithmic roll-off needs it: it
// never reaches zero by itself.
float FadeAtEnd(const AudioSource& source, float distance) {
  if (source.GetRollOff() != RollOff::Logarithmic) return 1;
  const float max = source.MaxDistance();
  return max > 0 ? std::clamp((max - distance) / (max / 10), 0.0f, 1.0f) : 0;
}

}  // namespace

AudioHost::AudioHost(FrameHost& frames) : _step(frames.Attach(FrameStep::LateHost, "sound", [this] { Update(); })) {}

void AudioHost::Update() {
  IAudioDevice& device = IAudioDevice::Current();
  std::erase_if(AudioSource::Started(), [](AudioSource* source) {
    if (source->IsPlaying()) return false;
    source->Forget();
    return true;
  });
  if (!device.IsSounding()) return;

  const AudioListener* listener = AudioListener::Current();
  const Pose pose = listener ? listener->GetTransform().WorldPose() : Pose();
  std::swap(_voices, _before);
  _voices.clear();
  for (AudioSource* source : AudioSource::Started()) Add(*source, pose);
  KeepEnding();
  ChooseMostImportant();
  device.Play(_voices);
}

void AudioHost::Add(AudioSource& source, const Pose& listener) {
  const FrameClock& clock = FrameClock::Get();
  const double now = clock.SinceStart();
  if (source._since > now || source.Object().IsHeadless()) return;

  const Vec3 place = InverseTransformPoint(listener, source.GetTransform().Position());
  const float distance = Length(place);
  const float lastDistance = std::exchange(source._heardAt, distance);
  const float blend = source.CurveAt(SourceCurve::SpatialBlend, distance, source._spatialBlend);
  Voice voice;
  voice.gain = source.Mix(distance, source.SpatialGain(distance) * FadeAtEnd(source, distance));
  if (source._group) voice.gain *= source._group->Gain();
  if (voice.gain <= 0) return;

  voice.id = source._play;
  voice.clip = source._clip;
  // A sound that began since the last frame is heard from its start.
  voice.time = now - source._since <= clock.UnscaledDelta() ? source._time : source.Time();
  voice.loops = source._loop;
  voice.endsAt = source.EndsAt();
  voice.priority = source._priority;
  voice.pitch = source.Speed();
  if (const float speed = (distance - lastDistance) / std::max(clock.UnscaledDelta(), 0.001f);
      lastDistance >= 0 && std::abs(speed) < kFastest)
    voice.pitch *= kSpeedOfSound / (kSpeedOfSound + speed * source._doppler * blend);
  if (blend > 0 || source._pan != 0) {
    const float pan = std::clamp(source._pan, -1.0f, 1.0f);
    const Vec3 panned = {pan, 0, std::sqrt(1 - pan * pan)};
    voice.direction = NormalizeOrZero(Lerp(panned, NormalizeOrZero(place), std::clamp(blend, 0.0f, 1.0f)));
  }
  voice.spread = source.CurveAt(SourceCurve::Spread, distance, source._spread);
  _voices.push_back(std::move(voice));
}

void AudioHost::KeepEnding() {
  const double now = FrameClock::Get().SinceStart();
  for (Voice& voice : _before) {
    if (voice.loops || now < voice.endsAt || now >= voice.endsAt + kEnding) continue;
    if (std::ranges::find(_voices, voice.id, &Voice::id) == _voices.end()) _voices.push_back(std::move(voice));
  }
}

void AudioHost::ChooseMostImportant() {
  if (_voices.size() <= IAudioDevice::kMostVoices) return;
  const auto end = _voices.begin() + IAudioDevice::kMostVoices;
  std::nth_element(_voices.begin(), end, _voices.end(), [](const Voice& a, const Voice& b) {
    return a.priority != b.priority ? a.priority < b.priority : a.gain > b.gain;
  });
  _voices.erase(end, _voices.end());
}

}  // namespace engine
