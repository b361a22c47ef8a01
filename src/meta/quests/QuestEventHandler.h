#pragma once

#include <functional>
#include <memory>

#include "core/events/EventBus.h"

namespace meta {

class AccountContext;
class IStageProgressChecker;

// Passes the events of an account between raids to its active quests, and updates the state of quests that have moved.
class QuestEventHandler {
 public:
  using StageProgressCheckerGetter = std::function<std::unique_ptr<IStageProgressChecker>()>;

  // The context has to outlive the subscriptions.
  QuestEventHandler(AccountContext& accountContext, StageProgressCheckerGetter stageProgressCheckerGetter)
      : _accountContext(accountContext), _stageProgressCheckerGetter(std::move(stageProgressCheckerGetter)) {}

  using OnUpdate = std::function<void(const core::SharedEvent& eventArgs)>;

  // Subscribes with the given key. `onUpdate` is called after each event that has changed a quest.
  static void SubscribeToEvents(std::shared_ptr<const QuestEventHandler> handler, core::IEventSubscriber& subscriber,
                                core::IEventPublisher& eventPublisher, OnUpdate onUpdate, core::UnsubscribeKey key);
  // True when the event has changed a quest.
  bool HandleQuestRelatedEvent(const core::GameEventArgs& args, core::IEventPublisher& eventPublisher) const;

 private:
  AccountContext& _accountContext;
  const StageProgressCheckerGetter _stageProgressCheckerGetter;
};

}  // namespace meta
