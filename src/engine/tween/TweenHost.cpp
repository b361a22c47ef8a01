/*
 * Holds the running motions and advances them once in each tween step of the frame. Start collects
 * motions in _new, and Advance merges them before its loop: callbacks in the loop may start more,
 * which would otherwise change the list while it is walked.
 */
#include "engine/tween/TweenHost.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/process/FrameHost.h"
#include "engine/tween/Motion.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Tweens");

}  // namespace

TweenHost& TweenHost::Current() {
  if (TweenHost* newest = Newest<TweenHost>::Get()) return *newest;
  throw InvalidOperation("there is no tween host");
}

TweenHost::TweenHost(FrameHost& frames) : _step(frames.Attach(FrameStep::Tweens, "tweens", [this] { Advance(); })) {}

void TweenHost::Start(std::shared_ptr<detail::Motion> motion) {
  if (!std::exchange(motion->_isListed, true)) _new.push_back(std::move(motion));
}

void TweenHost::KillAll(const RefTarget* owner) {
  const AnyRef killed(owner);
  for (const List* list : {&_motions, &_new})
    for (const auto& motion : *list) motion->KillOf(killed);
}

void TweenHost::Advance() {
  if (!_new.empty()) {
    _motions.insert(_motions.end(), _new.begin(), _new.end());
    _new.clear();
    // A kept motion that is played again comes back with its old, lower number, so appending alone
    // wouldn't keep the order.
    std::sort(_motions.begin(), _motions.end(), [](const auto& a, const auto& b) { return a->_number < b->_number; });
  }
  const FrameClock& clock = FrameClock::Get();
  for (const auto& motion : _motions) {
    if (!motion->IsPlaying() || motion->_playedIn == clock.FrameNumber()) continue;
    try {
      motion->Advance(motion->isRealTime ? clock.UnscaledDelta() : clock.Delta());
    } catch (...) {
      kLog.Error(std::current_exception(), "A tween failed and is given up");
      motion->Kill();
    }
  }
  for (auto& motion : _motions) {
    // A kept motion that is paused or finished leaves the list until Start lists it again; a
    // paused one that isn't kept stays.
    if (!motion->IsPart() && motion->IsActive() && (motion->IsPlaying() || !motion->isKept)) continue;
    motion->_isListed = false;
    _ended.push_back(std::move(motion));
  }
  std::erase(_motions, nullptr);
  _ended.clear();  // last: what the tweens held may use tweens when it goes
}

}  // namespace engine
