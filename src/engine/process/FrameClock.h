#pragma once

#include <cstdint>

namespace engine {

// The times of the current frame, read at its start, so that they are constant within the frame. There is one clock,
// for the main thread; the frame host updates it. Uses doubles: a float would have steps of 8 ms after a day.
class FrameClock {
 public:
  static FrameClock& Get();

  uint64_t FrameNumber() const { return _frameNumber; }  // 1 in the first frame

  // Seconds since the previous frame, 0 in the first. Long frames aren't shortened.
  float Delta() const { return static_cast<float>(_delta); }
  float UnscaledDelta() const { return static_cast<float>(_unscaledDelta); }

  double Time() const { return _time; }              // the sum of all Delta
  double SinceStart() const { return _sinceStart; }  // in real time: not scaled, never paused
  double SinceSceneLoad() const { return _time - _sceneLoadedAt; }

  // Takes effect in the next frame; 0 pauses the time.
  void SetTimeScale(float scale);
  float TimeScale() const { return static_cast<float>(_timeScale); }

  // The scene layer calls it for each scene that replaces the others.
  void ResetSceneTime() { _sceneLoadedAt = _time; }

 private:
  friend class FrameHost;
  void Advance(double seconds);

  uint64_t _frameNumber = 0;
  double _delta = 0;
  double _unscaledDelta = 0;
  double _timeScale = 1;
  double _time = 0;
  double _sinceStart = 0;
  double _sceneLoadedAt = 0;
};

}  // namespace engine
