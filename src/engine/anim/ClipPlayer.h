#pragma once

#include <deque>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/anim/AnimatedComponent.h"
#include "engine/anim/Clip.h"

namespace engine {

class Rig;

// Plays whole clips by name on its object and what is below, without mixing them. While it is disabled it does nothing
// by itself, but can still be set to a time and sampled: that is how platforms move alike on both sides. Deactivating
// the object stops all clips.
class ClipPlayer final : public AnimatedComponent {
 public:
  ENGINE_TYPE(ClipPlayer)

  // How one clip goes. Times count on through the rounds of loops.
  struct State {
    AssetRef<Clip> clip;
    double time = 0;  // seconds
    float speed = 1;
    bool enabled = false;  // it poses, and moves on while the player is enabled
  };

  ClipPlayer();
  ~ClipPlayer() override;

  const AssetRef<Clip>& DefaultClip() const { return _clip; }
  void SetDefaultClip(AssetRef<Clip> clip);
  // Null when the player has no such clip. Good for as long as the player.
  State* Find(std::string_view name);

  // From the clip's start; stops all others. False, and nothing done, without such a clip.
  bool Play(std::string_view name);
  bool Play();  // the default clip
  void StopAll();
  bool IsPlaying(std::string_view name) const;
  bool IsPlaying() const;  // any

  // Poses the objects now, at the times as they are set. Fires no events.
  void Sample();

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Advance(float seconds) override;
  // One for each clip, made when first needed.
  std::deque<State>& States() const;
  void Add(const AssetRef<Clip>& clip) const;

  std::vector<AssetRef<Clip>> _clips;
  AssetRef<Clip> _clip;            // the default one, which needn't be in the list
  bool _playAutomatically = true;  // the default clip, whenever the player is enabled and plays nothing
  mutable std::deque<State> _states;
  std::unique_ptr<Rig> _rig;
};

}  // namespace engine
