#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/audio/IAudioDevice.h"

namespace engine {

// Plays with OpenAL Soft. It mixes, bends the pitch and places sounds around the head; how loud they are is settled
// before.
class OpenAlDevice final : public IAudioDevice {
 public:
  // Throws when the machine has no sound card.
  OpenAlDevice();
  ~OpenAlDevice() override;

  std::string DeviceName() const override;
  void Play(std::span<const Voice> voices) override;

 private:
  struct Context;
  struct Buffer;
  struct Sounding {
    uint32_t source = 0;
    AssetRef<AudioClip> clip;
    uint64_t frame = 0;  // the last one in which it was among the voices
  };

  uint32_t BufferOf(const AudioClip& clip);
  Sounding Begin(const Voice& voice);
  static void Set(uint32_t source, const Voice& voice);
  void End(const Sounding& sounding);

  std::shared_ptr<Context> _context;
  std::unordered_map<uint64_t, Sounding> _soundings;  // by the id of the voice
  std::vector<uint32_t> _free;                        // sources
  uint64_t _frame = 0;
};

}  // namespace engine
