#include "engine/backend/openal/OpenAlDevice.h"

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

namespace engine {

namespace {

// Without a sound card, some of the library's drivers complain at length instead of just failing.
ALCdevice* OpenDevice() {
  if (!std::filesystem::exists("/dev/snd")) setenv("ALSOFT_DRIVERS", "-alsa,-sndio,-jack,-oss,-null,", 0);
  return alcOpenDevice(nullptr);
}

}  // namespace

// The library's device and context. Lives until the last buffer is gone, because clips may outlive the OpenAlDevice.
struct OpenAlDevice::Context {
  Context() : device(OpenDevice()) {
    if (!device) throw std::runtime_error("the system has no sound device");
    context = alcCreateContext(device, nullptr);
    if (!context || !alcMakeContextCurrent(context)) {
      End();
      throw std::runtime_error("the sound device can't be used");
    }
  }
  Context(const Context&) = delete;
  Context& operator=(const Context&) = delete;
  ~Context() { End(); }

  void End() const {
    if (alcGetCurrentContext() == context) alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    alcCloseDevice(device);
  }

  ALCdevice* device;
  ALCcontext* context = nullptr;
};

// The library's copy of a clip's samples, owned by the clip.
struct OpenAlDevice::Buffer {
  Buffer(std::shared_ptr<Context> c, const AudioClip& clip) : context(std::move(c)) {
    const std::span<const int16_t> samples = clip.Samples();
    alGenBuffers(1, &name);
    alBufferData(name, clip.Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                 static_cast<ALsizei>(samples.size_bytes()), clip.Rate());
    clip.DropSamples();
  }
  Buffer(const Buffer&) = delete;
  Buffer& operator=(const Buffer&) = delete;
  // Runs on any thread, and perhaps beside a newer device.
  ~Buffer() {
    alcSetThreadContext(context->context);
    alDeleteBuffers(1, &name);
    alcSetThreadContext(nullptr);
  }

  std::shared_ptr<Context> context;
  uint32_t name = 0;
};

OpenAlDevice::OpenAlDevice() : IAudioDevice(true), _context(std::make_shared<Context>()) {
  _free.resize(kMostVoices);
  alGenSources(static_cast<ALsizei>(_free.size()), _free.data());
  for (uint32_t source : _free) {
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(source, AL_ROLLOFF_FACTOR, 0);
    alSourcef(source, AL_MAX_GAIN, 16);
  }
}

OpenAlDevice::~OpenAlDevice() {
  for (const auto& [id, sounding] : _soundings) End(sounding);
  alDeleteSources(static_cast<ALsizei>(_free.size()), _free.data());
}

std::string OpenAlDevice::DeviceName() const {
  return alcGetString(_context->device, ALC_ALL_DEVICES_SPECIFIER);
}

void OpenAlDevice::Play(std::span<const Voice> voices) {
  ++_frame;
  for (const Voice& voice : voices) {
    auto sounding = _soundings.find(voice.id);
    if (sounding != _soundings.end()) sounding->second.frame = _frame;
  }
  // Ends voices that fell silent first, because new voices need their sources.
  std::erase_if(_soundings, [this](const auto& each) {
    if (each.second.frame == _frame) return false;
    End(each.second);
    return true;
  });
  for (const Voice& voice : voices) {
    const auto [sounding, isNew] = _soundings.try_emplace(voice.id);
    if (isNew) sounding->second = Begin(voice);
    Set(sounding->second.source, voice);
    if (isNew) alSourcePlay(sounding->second.source);
  }
}

uint32_t OpenAlDevice::BufferOf(const AudioClip& clip) {
  DeviceSlot& slot = clip.Device();
  const auto* buffer = static_cast<const Buffer*>(slot.copy.get());
  if (!buffer || buffer->context != _context) {
    auto copy = std::make_shared<Buffer>(_context, clip);
    buffer = copy.get();
    slot.copy = std::move(copy);
  }
  return buffer->name;
}

OpenAlDevice::Sounding OpenAlDevice::Begin(const Voice& voice) {
  const uint32_t source = _free.back();
  _free.pop_back();
  alSourcei(source, AL_BUFFER, static_cast<ALint>(BufferOf(*voice.clip)));
  alSourcef(source, AL_SEC_OFFSET, voice.time);
  return {source, voice.clip, _frame};
}

void OpenAlDevice::Set(uint32_t source, const Voice& voice) {
  alSourcei(source, AL_LOOPING, voice.loops);
  alSourcef(source, AL_GAIN, voice.gain);
  alSourcef(source, AL_PITCH, voice.pitch);
  alSource3f(source, AL_POSITION, voice.direction.x, voice.direction.y, -voice.direction.z);
  const bool isPlaced = voice.direction != Vec3();
  alSourcei(source, AL_SOURCE_SPATIALIZE_SOFT, isPlaced ? AL_TRUE : AL_AUTO_SOFT);
  // The library takes the radius of a sound at a distance of 1, not an angle. From half a turn on, the listener stands
  // inside the sound.
  const float spread = std::clamp(voice.spread, 0.0f, 359.0f);
  constexpr float kDegrees = std::numbers::pi_v<float> / 180;
  alSourcef(source, AL_SOURCE_RADIUS, spread <= 180 ? std::sin(spread / 2 * kDegrees) : 180 / (360 - spread));
}

void OpenAlDevice::End(const Sounding& sounding) {
  alSourceStop(sounding.source);
  alSourcei(sounding.source, AL_BUFFER, 0);  // else the buffer can't be deleted
  _free.push_back(sounding.source);
}

}  // namespace engine
