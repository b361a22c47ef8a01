#pragma once

#include <algorithm>
#include <deque>

#include "engine/process/FrameClock.h"

namespace ui {

// The messages of quests, which are shown one after the other once the player has a character. Each message has its own
// delay, which begins then at the earliest. A message waits until all earlier ones are shown.
template <class T>
class MessageQueue {
 public:
  // Starts the messages. In raids, drops those that are only for the shelter.
  void Begin(bool isShelterMode) {
    _isEnabled = true;
    _isShelterMode = isShelterMode;
    _timeStartHandling = engine::FrameClock::Get().SinceStart();
    if (!isShelterMode) std::erase_if(_entries, [](const Entry& entry) { return entry.IsOnlyForShelter; });
  }

  void Add(T message, float delayBeforeDisplay, bool isOnlyForShelter) {
    if (isOnlyForShelter && !_isShelterMode) return;
    _entries.push_back(
        {std::move(message), engine::FrameClock::Get().SinceStart(), delayBeforeDisplay, isOnlyForShelter});
  }

  bool IsEmpty() const { return _entries.empty(); }
  bool IsNextDue() const {
    if (!_isEnabled || _entries.empty()) return false;
    const Entry& next = _entries.front();
    const double waitingSince = std::max(_timeStartHandling, next.TimeHandled);
    return engine::FrameClock::Get().SinceStart() - waitingSince > double{next.DelayBeforeDisplay};
  }
  T TakeNext() {
    T message = std::move(_entries.front().Message);
    _entries.pop_front();
    return message;
  }

 private:
  struct Entry {
    T Message;
    double TimeHandled;        // real time, like all times here
    float DelayBeforeDisplay;  // seconds
    bool IsOnlyForShelter;
  };

  std::deque<Entry> _entries;
  double _timeStartHandling = 0;
  bool _isEnabled = false;
  bool _isShelterMode = true;  // false once a raid begins
};

}  // namespace ui
