#pragma once

#include <cmath>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/scene/Ref.h"
#include "engine/tween/Ease.h"

namespace engine {

namespace detail {
class Motion;
}

// How a tween changes its target. Ready-made tweens of a class stand beside it and are made with TweenTo; only what is
// no plain value needs a class of its own.
class TweenTarget {
 public:
  virtual ~TweenTarget() = default;
  // Before the first Set: the present value is where the way begins.
  virtual void Start() = 0;
  // 0 is the start, 1 exactly the end.
  virtual void Set(float factor) = 0;
};

enum class Loop : uint8_t { Restart, Yoyo };
void Describe(TypeBuilder<Loop>& t);

// A change over time that runs by itself, from the next frame on, until it is done or its owner is gone:
//
//   FadeTo(*_group.Get(), 0, 0.3f).SetEase(Ease::OutSine).OnDone([this] { SetVisible(false); });
//
// This is a handle, which may be dropped, and copied: the tween runs on. Once the tween is done, all operations do
// nothing. Main thread only.
class Tween {
 public:
  Tween() = default;
  // Ends silently when the owner is gone; null for none.
  Tween(const RefTarget* owner, std::unique_ptr<TweenTarget> target, float seconds);

  // --- How it goes; to be told before its first step

  Tween& SetEase(Ease ease);  // by default OutQuad; sequences have none
  Tween& SetDelay(float seconds);
  Tween& SetLoops(int count, Loop kind = Loop::Restart);  // -1 for ever; in a sequence once instead
  Tween& SetRealTime();                                   // goes on while the game stands still
  Tween& OnDone(std::function<void()> f);                 // at its end, or its start when played backwards
  // Being done, it waits to be played again for as long as somebody holds it.
  Tween& Keep();
  // Replaces the length given at first, without delay and loops; also in a running sequence.
  Tween& SetLength(float seconds);

  // --- While it runs

  void Kill();      // values stay where they are, nothing is called
  void Complete();  // jumps to the end of its way, calls what it passes; an endless one ends its present round
  void Pause();
  Tween& Play();  // goes on, forwards
  Tween& PlayBackwards();
  void Restart();  // from its start; the delay counts again
  void Rewind();   // to its start, and waits there

  bool IsActive() const;   // not yet done nor killed
  bool IsPlaying() const;  // and not paused
  // From start to end, in seconds: delay and loops included, infinite for endless ones.
  float Duration() const;

 protected:
  friend class Sequence;
  explicit Tween(std::shared_ptr<detail::Motion> motion) : _motion(std::move(motion)) {}

  std::shared_ptr<detail::Motion> _motion;

 private:
  template <class F>
  Tween& Run(F begin);
};

// Kills all tweens of that owner, those in sequences of others included.
void KillAll(const RefTarget* owner);
// Calls f after so many seconds.
Tween After(float seconds, std::function<void()> f, const RefTarget* owner = nullptr);

namespace detail {

inline int Between(int from, int to, float factor) {
  return static_cast<int>(std::lround(from + (double{1} * to - from) * factor));
}
template <class T>
T Between(const T& from, const T& to, float factor) {
  return Lerp(from, to, factor);
}

template <class T>
struct TweenedValue final : TweenTarget {
  TweenedValue(std::function<T()> g, std::function<void(T)> s, T t) : get(std::move(g)), set(std::move(s)), to(t) {}
  void Start() override {
    if (!from) from = get();
  }
  void Set(float factor) override { set(factor == 1 ? to : Between(*from, to, factor)); }

  std::function<T()> get;
  std::function<void(T)> set;
  std::optional<T> from;
  T to;
};

}  // namespace detail

// A tween of a float, int, vector or colour.
template <class T>
class ValueTween : public Tween {
 public:
  ValueTween(const RefTarget* owner, std::function<T()> get, std::function<void(T)> set, T to, float seconds)
      : ValueTween(owner, new detail::TweenedValue<T>(std::move(get), std::move(set), to), seconds) {}

  // Writes the value at once, and starts there. Without this the start is read at the first step.
  Tween& From(T value) {
    if (IsActive()) {
      _value->from = value;
      _value->set(value);
    }
    return *this;
  }

 private:
  ValueTween(const RefTarget* owner, detail::TweenedValue<T>* value, float seconds)
      : Tween(owner, std::unique_ptr<TweenTarget>(value), seconds), _value(value) {}

  detail::TweenedValue<T>* _value;  // lives as long as the tween is active
};

// Changes whatever `get` and `set` stand for to a value:
//
//   ValueTween<float> FadeTo(CanvasGroup& group, float alpha, float seconds) {
//     return TweenTo<float>(&group, [&group] { return group.Alpha(); }, [&group](float a) { group.SetAlpha(a); },
//     alpha,
//                           seconds);
//   }
//
// Neither is called once the owner is gone, so both may hold it by reference.
template <class T>
ValueTween<T> TweenTo(const RefTarget* owner, std::function<T()> get, std::function<void(T)> set,
                      std::type_identity_t<T> to, float seconds) {
  return ValueTween<T>(owner, std::move(get), std::move(set), to, seconds);
}

}  // namespace engine
