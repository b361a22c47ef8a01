/*
 * Fills a quest's row with either one action button or a progress text, and keeps that text up to
 * date. The methods that set the quest's situation only switch parts on, and Clear is what
 * switches them off, so call Clear before the row changes from one situation to another. The row
 * shares ownership of the objectives, which lets OnUpdate poll their progress until Clear releases
 * them.
 */
#include "ui/quests/QuestTableView.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "meta/quests/QuestUtils.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

void AbstractQuestView::Describe(engine::TypeBuilder<AbstractQuestView>& t) {
  t.Base<BaseView>();
}

void QuestTableView::Describe(engine::TypeBuilder<QuestTableView>& t) {
  t.Base<AbstractQuestView>().Mark(engine::Steps::kUpdate);
  t.Field("_acceptQuestButton", &QuestTableView::_acceptQuestButton);
  t.Field("_giveQuestItemsButton", &QuestTableView::_giveQuestItemsButton);
  t.Field("_takeQuestRewardsButton", &QuestTableView::_takeQuestRewardsButton);
  t.Field("_nameLocalizeEvent", &QuestTableView::_nameLocalizeEvent);
  t.Field("_shortDescriptionNameLocalizeEvent", &QuestTableView::_shortDescriptionNameLocalizeEvent);
  t.Field("_progressLabel", &QuestTableView::_progressLabel);
  t.Field("_inProgressLocalizedString", &QuestTableView::_inProgressLocalizedString);
}

void QuestTableView::SetName(const engine::LocalizedString& name) {
  _nameLocalizeEvent->SetString(name);
}

void QuestTableView::SetShortDescription(const engine::LocalizedString& shortDescription) {
  _shortDescriptionNameLocalizeEvent->SetString(shortDescription);
}

void QuestTableView::ShowButton(const engine::Ref<ButtonController>& button, std::function<void()> callback) {
  engine::EventList& clicks = button->OnClick();
  // Drops the handler of an earlier quest first; otherwise a reused row would run both callbacks
  // on one click. With an empty callback the button is shown but has no handler from this row.
  clicks.Remove(this);
  if (callback) clicks.Add(this, std::move(callback));
  button->SetVisible(true);
}

void QuestTableView::SetCanBeAccepted(std::function<void()> acceptQuestCallback) {
  ShowButton(_acceptQuestButton, std::move(acceptQuestCallback));
}

void QuestTableView::SetReadyToGiveReward(std::function<void()> takeQuestRewardsCallback) {
  ShowButton(_takeQuestRewardsButton, std::move(takeQuestRewardsCallback));
}

void QuestTableView::SetActive(Objectives objectives, std::function<void()> giveQuestItemsCallback) {
  _objectives = std::move(objectives);
  const auto canHandIn = [](const auto& objective) { return meta::QuestUtils::IsSendButtonAvailable(*objective); };
  // One objective that can be handed in is enough for the button. The progress sums are then left
  // alone, and OnUpdate stays idle while the button is visible.
  if (std::ranges::any_of(_objectives, canHandIn))
    return ShowButton(_giveQuestItemsButton, std::move(giveQuestItemsCallback));
  _targetProgress = 0;
  // All objectives count into one pair of numbers: progress 1 of 2 and 3 of 4 is shown as "4/6".
  for (const auto& objective : _objectives) _targetProgress += objective->TargetProgress();
  _currentProgress = SumProgress();
  ShowProgress();
}

int64_t QuestTableView::SumProgress() const {
  int64_t sum = 0;
  for (const auto& objective : _objectives) sum += objective->Progress();
  return sum;
}

void QuestTableView::ShowProgress() {
  _inProgressLocalizedString.SetArguments({std::to_string(_currentProgress) + "/" + std::to_string(_targetProgress)});
  _progressLabel->SetText(_inProgressLocalizedString.Text());
  _progressLabel->Object().SetActive(true);
}

void QuestTableView::OnUpdate() {
  // Refreshes only the number. Changing between the number and the button takes a new SetActive
  // call.
  if (_objectives.empty() || _giveQuestItemsButton->IsVisible()) return;
  const int64_t progress = SumProgress();
  // Runs at every update, so the text is rebuilt only when the sum has changed.
  if (progress == _currentProgress) return;
  _currentProgress = progress;
  ShowProgress();
}

// Leaves the name, the description and the click handlers in place; ShowButton replaces a handler
// when its button is used again.
void QuestTableView::Clear() {
  for (const auto& button : {_acceptQuestButton, _giveQuestItemsButton, _takeQuestRewardsButton})
    button->SetVisible(false);
  _progressLabel->Object().SetActive(false);
  _objectives.clear();
  _currentProgress = 0;
  _targetProgress = 0;
}

}  // namespace ui
