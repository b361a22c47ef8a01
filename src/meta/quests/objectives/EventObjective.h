#pragma once

#include <cstdint>
#include <optional>

#include "meta/quests/objectives/QuestObjective.h"

namespace meta {

// The base of objectives that count events of one class, and of derived classes.
template <class Kind, class Event>
class EventObjective : public QuestObjectiveKind<Kind> {
 protected:
  // The progress by the event for the context's player or account; 0 or false: the event doesn't count.
  virtual int64_t Count(const Event& event, const ChangeQuestProgressContext& context) const = 0;
  // Whether the event names this objective. Needs Quest.h.
  bool IsNamedBy(const Event& event) const {
    const auto* stage = this->Stage();
    return stage && event.QuestId == stage->QuestId() && event.StageIndex == stage->Index() &&
           event.ObjectiveIndex == this->Index();
  }

 private:
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) final {
    const auto* event = engine::As<Event>(&context.GameEvent);
    const int64_t change = event ? Count(*event, context) : 0;
    return change != 0 ? std::optional(change) : std::nullopt;
  }
};

}  // namespace meta
