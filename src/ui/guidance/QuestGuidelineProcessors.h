#pragma once

#include <memory>

#include "core/utils/StateMachine.h"
#include "items/model/Item.h"
#include "meta/quests/messages/QuestGuidelines.h"

namespace core {
class EventManager;
}
namespace meta {
class IAlertNotificationManager;
}

namespace ui {

// Leads the player through a guideline with several steps: the guideline's alert always shows the current step. A
// processor ends with its guideline.
class IQuestGuidelineProcessor {
 public:
  virtual ~IQuestGuidelineProcessor() = default;
  virtual void Tick() = 0;  // once a frame
};

class QuestGuidelineProcessorFactory {
 public:
  QuestGuidelineProcessorFactory(core::EventManager& eventManager,
                                 meta::IAlertNotificationManager& alertNotificationManager)
      : _eventManager(eventManager), _alertNotificationManager(alertNotificationManager) {}

  // Returns null for guidelines without steps.
  std::unique_ptr<IQuestGuidelineProcessor> Create(const std::shared_ptr<const meta::AbstractQuestGuideline>& guideline,
                                                   const meta::QuestGuidelineInfo& info) const;

 private:
  core::EventManager& _eventManager;
  meta::IAlertNotificationManager& _alertNotificationManager;
};

// First shows the item that the player should tap or drag, then the place where the item goes.
class TapAndTapItemInteractionGuidelineProcessor final : public IQuestGuidelineProcessor {
 public:
  enum class State : uint8_t { WaitForItemSelection = 0, WaitForDestinationSelection = 1 };

  TapAndTapItemInteractionGuidelineProcessor(
      core::EventManager& eventManager, meta::IAlertNotificationManager& alertNotificationManager,
      std::shared_ptr<const meta::QuestTapAndTapItemInteractionGuidelineData> questGuidelineData,
      const meta::QuestGuidelineInfo& questGuidelineInfo);
  ~TapAndTapItemInteractionGuidelineProcessor() override;

  void Tick() override { _stateMachine.Update(); }

 private:
  void AddState(State state, const meta::AbstractQuestGuideline* guideline);
  void OnItemTouched(const items::ItemPtr& item);

  core::EventManager& _eventManager;
  meta::IAlertNotificationManager& _alertNotificationManager;
  const std::shared_ptr<const meta::QuestTapAndTapItemInteractionGuidelineData> _questGuidelineData;
  const meta::QuestGuidelineInfo _questGuidelineInfo;
  core::StateMachine<State> _stateMachine{"TapAndTapItemInteractionGuidelineProcessor"};
};
void Describe(engine::TypeBuilder<TapAndTapItemInteractionGuidelineProcessor::State>& t);

}  // namespace ui
