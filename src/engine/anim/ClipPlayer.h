#pragma once

#include <deque>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/anim/AnimatedComponent.h"
#include "engine/anim/Clip.h"

namespace engine {

class Rig;

// Plays single clips by name, on its object and the objects below, without blending. A disabled player does nothing by
// itself, but code can set a clip's time and call Sample: so platforms move in the same way on client and server.
// Deactivating the object stops all clips.
class ClipPlayer final : public AnimatedComponent {
 public:
  ENGINE_TYPE(ClipPlayer)

  // The playback of one clip. The time isn't reset at the end of a loop.
  struct State {
    AssetRef<Clip> clip;
    double time = 0;  // seconds
    float speed = 1;
    bool enabled = false;  // the clip poses objects, and its time runs while the player is enabled
  };

  ClipPlayer();
  ~ClipPlayer() override;

  const AssetRef<Clip>& DefaultClip() const { return _clip; }
  void SetDefaultClip(AssetRef<Clip> clip);
  // Null when the player has no such clip. The pointer stays valid as long as the player.
  State* Find(std::string_view name);

  // Plays the clip from its start, and stops all others. False, without changes, for an unknown clip.
  bool Play(std::string_view name);
  bool Play();  // plays the default clip
  void StopAll();
  bool IsPlaying(std::string_view name) const;
  bool IsPlaying() const;  // whether any clip is playing

  // Poses the objects now, by the current times of the clips. Fires no events.
  void Sample();

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Advance(float seconds) override;
  // Has a state for each clip, made at the first call.
  std::deque<State>& States() const;
  void Add(const AssetRef<Clip>& clip) const;

  std::vector<AssetRef<Clip>> _clips;
  AssetRef<Clip> _clip;            // the default clip, which needn't be in the list
  bool _playAutomatically = true;  // plays the default clip when the player is enabled and no clip is playing
  mutable std::deque<State> _states;
  std::unique_ptr<Rig> _rig;
};

}  // namespace engine
