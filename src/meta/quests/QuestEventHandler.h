#pragma once

#include <functional>
#include <memory>

#include "core/events/EventBus.h"

namespace meta {

class AccountContext;
class IStageProgressChecker;

// Passes what happens to an account between raids on to its active quests, and files those that it moved.
class QuestEventHandler {
 public:
  using StageProgressCheckerGetter = std::function<std::unique_ptr<IStageProgressChecker>()>;

  // The context has to outlive the subscriptions.
  QuestEventHandler(AccountContext& accountContext, StageProgressCheckerGetter stageProgressCheckerGetter)
      : _accountContext(accountContext), _stageProgressCheckerGetter(std::move(stageProgressCheckerGetter)) {}

  using OnUpdate = std::function<void(const core::SharedEvent& eventArgs)>;

  // In the name of `key`. `onUpdate` is called after each event that moved a quest.
  static void SubscribeToEvents(std::shared_ptr<const QuestEventHandler> handler, core::IEventSubscriber& subscriber,
                                core::IEventPublisher& eventPublisher, OnUpdate onUpdate, core::UnsubscribeKey key);
  // Whether it moved any.
  bool HandleQuestRelatedEvent(const core::GameEventArgs& args, core::IEventPublisher& eventPublisher) const;

 private:
  AccountContext& _accountContext;
  const StageProgressCheckerGetter _stageProgressCheckerGetter;
};

}  // namespace meta
