/*
 * Builds a tree of faders from the groups in a mixer's settings and calculates the gain of a group
 * from it. OnFieldsSet makes the faders, and each AudioMixerGroup shares one of them, so a volume
 * set with SetFloat takes effect in groups that were handed out earlier. A group loaded as an
 * asset gets its fader in Finish, by name from its mixer; Name and Path must not be called before
 * that.
 */
#include "engine/audio/AudioMixer.h"

#include <cmath>

#include "engine/types/TypeBuilder.h"

namespace engine {

namespace detail {

struct MixerFader {
  std::string path;
  std::string name;  // the last part of the path
  std::string exposed;
  float volume = 0;  // decibels
  std::shared_ptr<const MixerFader> parent;
};

}  // namespace detail

void AudioMixerGroup::Describe(TypeBuilder<AudioMixerGroup>& t) {
  t.Base<Asset>();
}

const std::string& AudioMixerGroup::Name() const {
  return _fader->name;
}
const std::string& AudioMixerGroup::Path() const {
  return _fader->path;
}

// Adds the decibels up to the root: -14 in a parent of -6 gives -20, a gain of 0.1. One silent
// fader on the way silences the group.
float AudioMixerGroup::Gain() const {
  float volume = 0;
  for (const detail::MixerFader* fader = _fader.get(); fader; fader = fader->parent.get()) {
    if (fader->volume <= AudioMixer::kSilence) return 0;
    volume += fader->volume;
  }
  return std::pow(10.0f, volume / 20);
}

void AudioMixerGroup::Read(AssetFile& file) {
  _whole = file.Whole();
  _part = file.Part();
}

void AudioMixerGroup::Finish(AssetNeeds& needs) {
  const AssetRef<AudioMixer> mixer = needs.Get<AudioMixer>(_whole);
  if (needs.IsFailed(_whole, AudioMixer::StaticType())) throw std::runtime_error("its mixer can't be loaded");
  if (!mixer) return;
  // Compares only the last part of the path; of several groups with the same name, the first is
  // taken.
  const auto fader = std::ranges::find(mixer->_faders, _part, &detail::MixerFader::name);
  if (fader == mixer->_faders.end()) throw std::runtime_error("the mixer has no group " + _part);
  _fader = *fader;
}

void MixerGroupData::Describe(TypeBuilder<MixerGroupData>& t) {
  t.Field("path", &MixerGroupData::path);
  t.Field("volume", &MixerGroupData::volume);
  t.Field("exposed", &MixerGroupData::exposed);
}

void AudioMixer::Describe(TypeBuilder<AudioMixer>& t) {
  t.Base<SettingsAsset>();
  t.Field("groups", &AudioMixer::_data);
}

void AudioMixer::OnFieldsSet() {
  // Parents must be listed before their children, and only "Master" may have none. For
  // "Master/Music" the parent searched is "Master".
  for (const MixerGroupData& data : _data) {
    const size_t end = data.path.rfind('/');
    const auto parent = std::ranges::find(_faders, data.path.substr(0, end), &detail::MixerFader::path);
    if (end == std::string::npos ? data.path != "Master" : parent == _faders.end())
      throw std::runtime_error("there is nothing that the group " + data.path + " could be in");
    auto fader = std::make_shared<detail::MixerFader>();
    fader->path = data.path;
    fader->name = data.path.substr(end + 1);  // the whole path when it has no '/'
    fader->exposed = data.exposed;
    fader->volume = data.volume;
    // Must come before push_back, which can invalidate the iterator.
    if (end != std::string::npos) fader->parent = *parent;
    _faders.push_back(std::move(fader));
  }
}

std::vector<AssetRef<AudioMixerGroup>> AudioMixer::FindGroups(std::string_view path) const {
  // The added slashes make only whole parts match: "Music" finds "Master/Music" and
  // "Master/Music/Battle", but not "Master/MusicMenu".
  const std::string wanted = '/' + std::string(path) + '/';
  std::vector<AssetRef<AudioMixerGroup>> groups;
  for (const auto& fader : _faders)
    if (('/' + fader->path + '/').find(wanted) != std::string::npos)
      groups.emplace_back(std::make_shared<const AudioMixerGroup>(fader));
  return groups;
}

std::shared_ptr<detail::MixerFader> AudioMixer::FindExposed(std::string_view name) const {
  // Without the test, an empty name would find the first group that exposes nothing.
  const auto fader = name.empty() ? _faders.end() : std::ranges::find(_faders, name, &detail::MixerFader::exposed);
  return fader == _faders.end() ? nullptr : *fader;
}

bool AudioMixer::GetFloat(std::string_view name, float& value) const {
  const auto fader = FindExposed(name);
  if (fader) value = fader->volume;
  return fader != nullptr;
}

bool AudioMixer::SetFloat(std::string_view name, float value) const {
  const auto fader = FindExposed(name);
  if (fader) fader->volume = value;
  return fader != nullptr;
}

}  // namespace engine
