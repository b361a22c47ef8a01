#pragma once

#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Newest.h"
#include "engine/scene/Ref.h"

namespace engine {

class FrameHost;
namespace detail {
class Motion;
}

// Runs the tweens of the process in the order of their creation. There is one host, made at start-up before the scene
// host, because objects use it until their end.
class TweenHost {
 public:
  // The newest host. Throws when there is none.
  static TweenHost& Current();

  explicit TweenHost(FrameHost& frames);
  TweenHost(const TweenHost&) = delete;
  TweenHost& operator=(const TweenHost&) = delete;

  void KillAll(const RefTarget* owner);

 private:
  friend class Tween;
  using List = std::vector<std::shared_ptr<detail::Motion>>;

  // Runs the motion from the next frame on.
  void Start(std::shared_ptr<detail::Motion> motion);
  void Advance();

  List _motions;
  List _new;
  List _ended;
  Subscription _step;
  Newest<TweenHost> _newest{this};
};

}  // namespace engine
