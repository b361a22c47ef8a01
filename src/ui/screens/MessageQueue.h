#pragma once

#include <algorithm>
#include <deque>

#include "engine/process/FrameClock.h"

namespace ui {

// What quests have to tell, one after the other: once the player has his character, and each after its own delay, which
// begins then at the earliest. All others wait behind the first one.
template <class T>
class MessageQueue {
 public:
  // What only belongs to the shelter is dropped in raids.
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
    double TimeHandled;        // real time, as all here
    float DelayBeforeDisplay;  // seconds
    bool IsOnlyForShelter;
  };

  std::deque<Entry> _entries;
  double _timeStartHandling = 0;
  bool _isEnabled = false;
  bool _isShelterMode = true;  // until a raid begins
};

}  // namespace ui
