/*
 * Implements the handles through which tweens are set up and controlled. Their functions pass on
 * to the shared motion and do nothing for an empty handle. Those that start a motion go through
 * Run, which also gives it to the current host. Settings that change the length tell the
 * surrounding sequence, so that it can move its later parts.
 */
#include "engine/tween/Tween.h"

#include "engine/tween/Motion.h"
#include "engine/tween/TweenHost.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Describe(TypeBuilder<Loop>& t) {
  t.Value("Restart", Loop::Restart).Value("Yoyo", Loop::Yoyo);
}

Tween::Tween(const RefTarget* owner, std::unique_ptr<TweenTarget> target, float seconds)
    : _motion(std::make_shared<detail::TweenMotion>(owner, std::move(target), seconds)) {
  Play();
}

Tween& Tween::SetEase(Ease ease) {
  if (_motion) _motion->ease = ease;
  return *this;
}
Tween& Tween::SetDelay(float seconds) {
  if (!_motion) return *this;
  _motion->delay = seconds;
  _motion->LengthChanged();
  return *this;
}
Tween& Tween::SetLoops(int count, Loop kind) {
  if (!_motion) return *this;
  // A part can't be endless, as the sequence would never get past it. Motion::Join does the same
  // for a count set before.
  _motion->loops = count < 0 && _motion->IsPart() ? 1 : count;
  _motion->loopKind = kind;
  _motion->LengthChanged();
  return *this;
}
Tween& Tween::SetRealTime() {
  if (_motion) _motion->isRealTime = true;
  return *this;
}
Tween& Tween::OnDone(std::function<void()> f) {
  if (_motion) _motion->onDone = std::move(f);
  return *this;
}
Tween& Tween::Keep() {
  if (_motion) _motion->isKept = true;
  return *this;
}
Tween& Tween::SetLength(float seconds) {
  if (_motion) _motion->SetRoundLength(seconds);
  return *this;
}

void Tween::Kill() {
  if (_motion) _motion->Kill();
}
void Tween::Complete() {
  if (_motion) _motion->Complete();
}
void Tween::Pause() {
  if (_motion) _motion->Pause();
}
Tween& Tween::Play() {
  return Run([](detail::Motion& motion) { motion.Play(false); });
}
Tween& Tween::PlayBackwards() {
  return Run([](detail::Motion& motion) { motion.Play(true); });
}
void Tween::Restart() {
  Run([](detail::Motion& motion) { motion.Rewind(true); });
}
void Tween::Rewind() {
  if (_motion) _motion->Rewind(false);
}

// The host holds the motion from here on, so the handle may go. Finished or killed motions stay as
// they are, and parts aren't started, because their sequence sets their time.
template <class F>
Tween& Tween::Run(F begin) {
  if (!_motion || !_motion->IsActive() || _motion->IsPart()) return *this;
  begin(*_motion);
  TweenHost::Current().Start(_motion);
  return *this;
}

bool Tween::IsActive() const {
  return _motion && _motion->IsActive();
}
bool Tween::IsPlaying() const {
  return _motion && _motion->IsPlaying();
}
float Tween::Duration() const {
  return _motion ? static_cast<float>(_motion->Length()) : 0;
}

void KillAll(const RefTarget* owner) {
  TweenHost::Current().KillAll(owner);
}

// Without a target the tween only waits, and f runs as its end callback.
Tween After(float seconds, std::function<void()> f, const RefTarget* owner) {
  return Tween(owner, nullptr, seconds).OnDone(std::move(f));
}

}  // namespace engine
