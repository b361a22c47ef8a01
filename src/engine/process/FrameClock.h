#pragma once

#include <cstdint>

namespace engine {

// The times of the frame that is running: read once at its start, so that everything in a frame sees the same. There is
// one, for the main thread; the frame host moves it. Inside it counts in doubles: a float steps by 8 ms after a day.
class FrameClock {
 public:
  static FrameClock& Get();

  uint64_t FrameNumber() const { return _frameNumber; }  // 1 in the first frame

  // Seconds since the frame before, 0 in the first. Long frames are not cut.
  float Delta() const { return static_cast<float>(_delta); }
  float UnscaledDelta() const { return static_cast<float>(_unscaledDelta); }

  double Time() const { return _time; }              // the sum of all Delta
  double SinceStart() const { return _sinceStart; }  // real time: not scaled, never paused
  double SinceSceneLoad() const { return _time - _sceneLoadedAt; }

  // Takes effect with the next frame; 0 stands still.
  void SetTimeScale(float scale);
  float TimeScale() const { return static_cast<float>(_timeScale); }

  // Called by the scene layer for each scene that replaces the others.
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
