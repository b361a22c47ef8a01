#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "meta/quests/objectives/QuestObjective.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class Label;
class LocalizedText;
}  // namespace engine

namespace ui {

class ButtonController;

// A short row about a quest, with a button for its one possible action.
class AbstractQuestView : public BaseView {
 public:
  ENGINE_TYPE(AbstractQuestView)
  using Objectives = std::vector<std::shared_ptr<meta::QuestObjective>>;

  virtual void SetName(const engine::LocalizedString& name) = 0;
  virtual void SetShortDescription(const engine::LocalizedString& shortDescription) = 0;
  virtual void SetCanBeAccepted(std::function<void()> acceptQuestCallback) = 0;
  // Shows the quest's progress or, if the player should hand over items, a button for that.
  virtual void SetActive(Objectives objectives, std::function<void()> giveQuestItemsCallback) = 0;
  virtual void SetReadyToGiveReward(std::function<void()> takeQuestRewardsCallback) = 0;
  virtual void Clear() = 0;
};

// A row of a table of quests.
class QuestTableView final : public AbstractQuestView {
 public:
  ENGINE_TYPE(QuestTableView)
  void SetName(const engine::LocalizedString& name) override;
  void SetShortDescription(const engine::LocalizedString& shortDescription) override;
  void SetCanBeAccepted(std::function<void()> acceptQuestCallback) override;
  void SetActive(Objectives objectives, std::function<void()> giveQuestItemsCallback) override;
  void SetReadyToGiveReward(std::function<void()> takeQuestRewardsCallback) override;
  void Clear() override;

  void OnUpdate() override;

 private:
  void ShowButton(const engine::Ref<ButtonController>& button, std::function<void()> callback);
  int64_t SumProgress() const;
  void ShowProgress();

  engine::Ref<ButtonController> _acceptQuestButton;
  engine::Ref<ButtonController> _giveQuestItemsButton;
  engine::Ref<ButtonController> _takeQuestRewardsButton;
  engine::Ref<engine::LocalizedText> _nameLocalizeEvent;
  engine::Ref<engine::LocalizedText> _shortDescriptionNameLocalizeEvent;
  engine::Ref<engine::Label> _progressLabel;
  engine::LocalizedString _inProgressLocalizedString;  // {0} is "3/5"

  Objectives _objectives;
  int64_t _currentProgress = 0;
  int64_t _targetProgress = 0;
};

}  // namespace ui
