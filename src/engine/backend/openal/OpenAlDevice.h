#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/audio/IAudioDevice.h"

namespace engine {

// Plays sounds with OpenAL Soft, which mixes them, changes their pitch and places them around the listener. The volume
// of each voice is calculated before.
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
    uint64_t frame = 0;  // the last frame in which the list of voices had this one
  };

  uint32_t BufferOf(const AudioClip& clip);
  Sounding Begin(const Voice& voice);
  static void Set(uint32_t source, const Voice& voice);
  void End(const Sounding& sounding);

  std::shared_ptr<Context> _context;
  std::unordered_map<uint64_t, Sounding> _soundings;  // by the id of the voice
  std::vector<uint32_t> _free;                        // unused OpenAL sources
  uint64_t _frame = 0;
};

}  // namespace engine
