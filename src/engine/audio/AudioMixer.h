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

// What audio sources play into. The volumes of a mixer belong to the process, not to the file: they may change at any
// time, and everybody who holds the group hears it. Addresses name a group by its name: "Audio/Main.mixer[Ui]".
class AudioMixerGroup final : public Asset {
 public:
  ENGINE_TYPE(AudioMixerGroup)
  AudioMixerGroup() = default;  // to be loaded
  explicit AudioMixerGroup(std::shared_ptr<const detail::MixerFader> fader) : _fader(std::move(fader)) {}

  const std::string& Name() const;
  const std::string& Path() const;  // "Master/Ui"
  // What is left of a sound's amplitude, by the volumes of this group and all above it: 0 to 1, or more.
  float Gain() const;

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;

 private:
  std::string _whole, _part;  // of the address, while it is loaded
  std::shared_ptr<const detail::MixerFader> _fader;
};

struct MixerGroupData {
  ENGINE_RECORD(MixerGroupData)
  std::string path;     // starts with "Master"; groups come before those in them
  float volume = 0;     // decibels
  std::string exposed;  // the name by which GetFloat and SetFloat know the volume, or empty
};

// Groups of sounds whose volumes are set together:
//
//   { "format": 1, "type": "AudioMixer", "groups": [
//     {"path": "Master"}, {"path": "Master/Ui", "volume": -3, "exposed": "UiVolume"} ] }
class AudioMixer final : public SettingsAsset {
 public:
  ENGINE_TYPE(AudioMixer)
  static constexpr float kSilence = -80;  // decibels: this and less is nothing at all

  // "Master/Ui" and "Ui" find that group and all in it, "Master" finds all; in the order of the file.
  std::vector<AssetRef<AudioMixerGroup>> FindGroups(std::string_view path) const;

  // The exposed volumes, in decibels. False when there is none of that name.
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
