#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/TemplateReader.h"

namespace engine {

namespace detail {
struct MixerFader;
}

// A group of a mixer, into which audio sources play. Its volume belongs to the process, not to the file: it may change
// at any time, for all sources of the group. The address of a group has its name: "Audio/Main.mixer[Ui]".
class AudioMixerGroup final : public Asset {
 public:
  ENGINE_TYPE(AudioMixerGroup)
  AudioMixerGroup() = default;  // for loading from a file
  explicit AudioMixerGroup(std::shared_ptr<const detail::MixerFader> fader) : _fader(std::move(fader)) {}

  const std::string& Name() const;
  const std::string& Path() const;  // "Master/Ui"
  // The factor for the amplitude of sounds, from the volumes of this group and of all groups above: 0 to 1, or more.
  float Gain() const;

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;

 private:
  std::string _whole, _part;  // the parts of the address, while the asset is loaded
  std::shared_ptr<const detail::MixerFader> _fader;
};

struct MixerGroupData {
  ENGINE_RECORD(MixerGroupData)
  std::string path;     // starts with "Master"; parent groups come first
  float volume = 0;     // in decibels
  std::string exposed;  // the volume's name for GetFloat and SetFloat, or empty
};

// Groups of sounds with common volumes:
//
//   { "format": 1, "type": "AudioMixer", "groups": [
//     {"path": "Master"}, {"path": "Master/Ui", "volume": -3, "exposed": "UiVolume"} ] }
class AudioMixer final : public SettingsAsset {
 public:
  ENGINE_TYPE(AudioMixer)
  static constexpr float kSilence = -80;  // in decibels; values down from here are silent

  // "Master/Ui" and "Ui" find that group and all groups inside, "Master" finds all groups; in the order of the file.
  std::vector<AssetRef<AudioMixerGroup>> FindGroups(std::string_view path) const;

  // Get and set exposed volumes in decibels. False for an unknown name.
  bool GetFloat(std::string_view name, float& value) const;
  bool SetFloat(std::string_view name, float value) const;

 protected:
  void OnFieldsSet() override;

 private:
  friend class AudioMixerGroup;

  std::shared_ptr<detail::MixerFader> FindExposed(std::string_view name) const;

  std::vector<MixerGroupData> _data;
  std::vector<std::shared_ptr<detail::MixerFader>> _faders;
};

}  // namespace engine
