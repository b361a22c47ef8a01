/*
 * Keeps one playback state per distinct clip and turns the enabled ones into poses. Advance moves
 * their times on, fires the events passed on the way, poses the objects through Sample and a Rig,
 * and then disables finished clips. The states are filled from the clip list and the default clip
 * when States() first finds them empty.
 */
#include "engine/anim/ClipPlayer.h"

#include <algorithm>

#include "engine/anim/CallByName.h"
#include "engine/anim/Rig.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void ClipPlayer::Describe(TypeBuilder<ClipPlayer>& t) {
  t.Base<AnimatedComponent>();
  t.Field("clips", &ClipPlayer::_clips);
  t.Field("clip", &ClipPlayer::_clip);
  t.Field("playAutomatically", &ClipPlayer::_playAutomatically);
}

ClipPlayer::ClipPlayer() = default;
ClipPlayer::~ClipPlayer() = default;

// --- Clips

void ClipPlayer::Add(const AssetRef<Clip>& clip) const {
  // Null and duplicate clips are skipped. A deque keeps its elements in place on push_back, so
  // pointers from Find survive added clips.
  if (clip && std::ranges::find(_states, clip, &State::clip) == _states.end()) _states.push_back({clip});
}

std::deque<ClipPlayer::State>& ClipPlayer::States() const {
  if (_states.empty()) {
    for (const AssetRef<Clip>& clip : _clips) Add(clip);
    Add(_clip);
  }
  return _states;
}

void ClipPlayer::SetDefaultClip(AssetRef<Clip> clip) {
  // Fills the states from the list first: if the new clip were added to empty states, States()
  // would no longer find them empty and would leave out the listed clips.
  States();
  _clip = std::move(clip);
  Add(_clip);
}

ClipPlayer::State* ClipPlayer::Find(std::string_view name) {
  std::deque<State>& states = States();
  const auto found = std::ranges::find(states, name, [](const State& state) { return state.clip->Name(); });
  return found == states.end() ? nullptr : &*found;
}

// --- Playing

bool ClipPlayer::Play(std::string_view name) {
  State* state = Find(name);
  if (!state) return false;
  StopAll();
  state->time = 0;
  state->enabled = true;
  return true;
}

bool ClipPlayer::Play() {
  return _clip && Play(_clip->Name());
}

void ClipPlayer::StopAll() {
  for (State& state : States()) state.enabled = false;
}

bool ClipPlayer::IsPlaying(std::string_view name) const {
  return std::ranges::any_of(States(), [&](const State& s) { return s.enabled && s.clip->Name() == name; });
}
bool ClipPlayer::IsPlaying() const {
  return std::ranges::any_of(States(), &State::enabled);
}

void ClipPlayer::OnEnable() {
  AnimatedComponent::OnEnable();
  if (_playAutomatically && !IsPlaying()) Play();
}
void ClipPlayer::OnDisable() {
  AnimatedComponent::OnDisable();
  // Disabling the player alone leaves the states enabled, so OnEnable finds a clip playing and
  // doesn't restart the default one.
  if (!Object().IsActiveInHierarchy()) StopAll();
}

void ClipPlayer::Sample() {
  if (!_rig) _rig = std::make_unique<Rig>(Object(), false);
  _rig->Begin(false);
  for (const State& state : States()) {
    if (!state.enabled) continue;
    if (!_rig->Find(state.clip.Get())) _rig->Bind({&state.clip, 1});
    _rig->Add(*_rig->Find(state.clip.Get()), state.clip->TimeWithin(state.time), 1, false);
    // Each clip is a layer of its own at full weight, so where two enabled clips move the same
    // part, the later state wins.
    _rig->EndLayer(1, {}, false);
  }
  _rig->Write();
  _rig->TellAnimated();
}

void ClipPlayer::Advance(float seconds) {
  if (!IsPlaying()) return;
  for (size_t i = 0; i < _states.size(); ++i) {  // events may add clips
    State& state = _states[i];
    if (!state.enabled) continue;
    const double from = state.time;
    const double to = state.time += double{state.speed} * seconds;
    const AssetRef<Clip> clip = state.clip;
    // A clip that begins fires its events at time 0, too.
    if (to > from)
      clip->ForEvents(from <= 0 ? -1 : from, to, [&](const ClipEvent& event) { FireEvent(Object(), *clip, event); });
  }
  Sample();
  // Clips end after Sample, so the frame that reaches the end is still posed.
  for (State& state : _states) {
    const bool isOver = state.speed < 0 ? state.time <= 0 : state.time >= state.clip->Length();
    if (isOver && state.clip->Wrap() == ClipWrap::Once) state.enabled = false;
  }
}

}  // namespace engine
